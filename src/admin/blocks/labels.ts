import { isSameId } from '@/common/format/lookupMaps'
import type { Choice } from '@/common/ui/inputs/fields'
import { toChoices } from '@/common/ui/inputs/selection'

/** What people call the values of a field. */
export type Labels = Record<string, string>

/** Adds a record's own value to choices that lack it, so that it is shown and survives a save. */
export function addStoredChoice(choices: Choice[], held?: string | number | null, label = String(held)): Choice[] {
  const isMissing = held && !choices.some(({ value }) => isSameId(value, held))
  return isMissing ? [...choices, { value: held, label }] : choices
}

export const toChoicesWithStored = (labels: Labels = {}, held?: string | null) =>
  addStoredChoice(toChoices(labels), held)

export const getLabel = (labels: Labels, value?: string | null) => (value ? (labels[value] ?? value) : '')
