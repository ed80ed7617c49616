import { isOpen, type Instruction } from '../records/instruction'

export interface Group {
  /** Stays the same through a renaming. */
  key: number
  /** Undefined for those that never had a group; empty for a new group that waits for its name. */
  name: string | undefined
  members: Instruction[]
}

/** A value that the service stores, and so not a text to translate. */
export const DEFAULT_GROUP = 'Checklist'

const groupOf = ({ group }: Instruction) => group ?? undefined

/** In the order in which they first occur, each with its members by `order`. */
export function groupsOf(list: readonly Instruction[]): Group[] {
  return [...new Set(list.map(groupOf))].map((name) => {
    const members = list.filter((one) => groupOf(one) === name)
    return { key: members[0]!.id, name, members: members.sort((one, other) => (one.order ?? 0) - (other.order ?? 0)) }
  })
}

export function progressOf(list: readonly Instruction[]) {
  const part = (count: number) => ({ count, share: Math.round((count / list.length) * 100) || 0 })
  const open = list.filter(isOpen).length
  return { open: part(open), done: part(list.length - open) }
}
