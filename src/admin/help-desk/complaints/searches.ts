// What can be searched for, and how the service is asked.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { parseAmount } from '@/common/format/money'
import { getStatusLabel } from '@/common/complaints/statuses'
import type { Query } from '@/common/http/address'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { globalCons, getNames } from '@/common/society/globalCons'
import type { Choice } from '@/common/ui/dialogs/ask'
import { toChoices } from '@/common/ui/inputs/selection'
import {
  createSearchInputs,
  createPeriodInputs,
  type Search,
  type SearchInput,
  type SearchKind,
} from '@/common/ui/search/searchKinds'

/** Narrows a search to complaints with such charges. */
export type Payment = '' | 'paid' | 'unpaid'

export interface ComplaintSearch extends Search {
  /** Narrows it to one day. */
  day?: string
  payment?: Payment
}

/** Where a list comes from. */
export interface Listing {
  path: string
  query?: Query
  /** The service hands it out page by page. */
  paged?: boolean
}

/** A list that is all there is, however long, in the shape that `Pages` reads. A refusal stays as it is. */
export function toSinglePage(reply: unknown) {
  if (!containsList(reply)) return reply
  const { rows } = parseListReply(reply)
  return { data: rows, metadata: { count: rows.length, total_page: 1 } }
}

/** Charges come as texts, and would be sent back as such with the rest of the record. */
export function withNumbers(reply: unknown): unknown {
  for (const row of parseListReply<Complaint>(reply).rows)
    Object.assign(row, { amount: parseAmount(row.amount), tax: parseAmount(row.tax) })
  return reply
}

export const oneOf = (choices: readonly Choice[]): SearchInput[] => [
  { type: 'choice', choices, searchesOnChange: true },
]
export const statuses = () =>
  Object.values(getNames('complaintstatus')).map((value) => ({ value, label: getStatusLabel(value) }))
export const natures = () => toChoices(globalCons.complainttype)

export const consoleKinds = (staff: readonly Choice[]): SearchKind[] => [
  { kind: 'Flat', label: LANG.UNIT_NO, inputs: createSearchInputs('Flat', globalCons.users) },
  { kind: 'Number', label: LANG.COMPLAINT_NO, inputs: createSearchInputs('Number') },
  { kind: 'Date', label: LANG.COMAPLAINT_DATE, inputs: createPeriodInputs() },
  { kind: 'Type', label: LANG.COMPLAINT_TYPE, inputs: oneOf(natures()) },
  { kind: 'Status', label: LANG.COMPLAINT_STATUS, inputs: oneOf(statuses()) },
  { kind: 'Staff', label: LANG.STAFF_NAME, inputs: oneOf(staff) },
  {
    kind: 'Common',
    label: LANG.COMMAN_COMPLAINT,
    inputs: [...oneOf(toChoices(globalCons.commonarea)), ...createPeriodInputs('')],
  },
]
