import { isOpen, type Instruction } from '../records/instruction'

export interface Group {
  /** Doesn't change when the group is renamed. */
  key: number
  /** Undefined for instructions without a group. Empty for a new group that has no name yet. */
  name: string | undefined
  instructions: Instruction[]
}

/** Not translated, because the service stores this value. */
export const DEFAULT_GROUP = 'Checklist'

const getGroupName = ({ group }: Instruction) => group ?? undefined

/** Returns the groups in the order in which the list mentions them. Their instructions are sorted by `order`. */
export function groupAndSortInstructions(list: readonly Instruction[]): Group[] {
  return [...new Set(list.map(getGroupName))].map((name) => {
    const instructions = list.filter((one) => getGroupName(one) === name)
    return {
      key: instructions[0]!.id,
      name,
      instructions: instructions.sort((one, other) => (one.order ?? 0) - (other.order ?? 0)),
    }
  })
}

export function getProgress(list: readonly Instruction[]) {
  const createShare = (count: number) => ({ count, share: Math.round((count / list.length) * 100) || 0 })
  const openCount = list.filter(isOpen).length
  return { open: createShare(openCount), done: createShare(list.length - openCount) }
}
