import { cycles } from '@/admin/books/cycle'
import { getPlanName } from '@/admin/books/usablePlans'
import type { CustomValues } from '@/admin/custom-forms/customInputs'
import { parseJsonObject } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import type { ApiReply } from '@/common/http/reply'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Check } from '@/common/ui/inputs/checks'
import type { Fields } from '@/common/ui/inputs/fields'
import type { Display } from '@/common/ui/messages'

/** Whether, and how many times, a unit pays a charge that is switched on unit by unit. */
export interface Entry {
  id?: number | null
  user_id: number
  flat_no: string
  billing_charges_id?: number | null
  /** For a charge that does not come with every cycle. */
  billing_cycle_id?: number | null
  active: Flag
  no_of_unit?: number | string | null
  remarks?: string | null
  data?: CustomValues | string | null
}

export const valuesOf = ({ data }: Entry) => parseJsonObject<CustomValues>(data)

/** Each plan has its own cycle for a month, so the label names the plan too. */
const cycleChoices = () =>
  cycles.rows.map(({ id, bill_type }) => ({
    value: id,
    label: [cycles.getName(id), getPlanName(bill_type)].filter(Boolean).join(' - '),
  }))

export const entryFields = ({ active, billing_cycle_id, no_of_unit, remarks }: Entry, isPerCycle: boolean) =>
  ({
    active: { type: 'checkbox', label: LANG.ACTIVE, initialValue: isFlagSet(active) },
    billing_cycle_id: {
      type: 'choice',
      label: LANG.BILLING_CYCLE,
      choices: cycleChoices(),
      initialValue: Number(billing_cycle_id) || undefined,
      isVisible: () => !isPerCycle,
    },
    no_of_unit: { type: 'number', label: LANG.NO_UNIT_PERSON, min: 0, initialValue: no_of_unit ?? undefined },
    remarks: { type: 'lines', label: LANG.REMARKS, initialValue: remarks ?? '' },
  }) as const satisfies Fields

/** Cycle and count are needed only while the entry is switched on. */
export const entryChecks = ({ active, billing_cycle_id, no_of_unit }: Entry, isPerCycle: boolean): Check[] => [
  [isFlagSet(active) && !isPerCycle && !billing_cycle_id, LANG.BILLING_CYCLE_OF_ENTRY_NEEDED, 'billing_cycle_id'],
  [isFlagSet(active) && !Number(no_of_unit), `${LANG.PLEASE_SELECT_INPUT} ${LANG.NO_UNIT_PERSON}`, 'no_of_unit'],
]

export function entryBody(entry: Entry, chargeId: number) {
  const { id, user_id, billing_cycle_id, active, no_of_unit, remarks } = entry
  const billing_charges_id = entry.billing_charges_id || chargeId
  const data = valuesOf(entry) ?? entry.data
  return {
    data: JSON.stringify([{ id, user_id, billing_charges_id, billing_cycle_id, active, no_of_unit, remarks, data }]),
  }
}

/** An import answers for each row of the sheet, and some may be taken while others are not. */
type ImportReply = ApiReply & { success?: boolean }

function linesOf({ data }: ImportReply) {
  const rows: (string | { status?: boolean; message?: string })[] = Object.values(data ?? {}).flat()
  return rows.map((row) => (typeof row === 'string' ? { message: row } : row))
}

export const isImported = (reply: ImportReply) =>
  reply.message !== 'Validation Error' &&
  (['error', 'warning'].includes(reply.status ?? '')
    ? linesOf(reply).some(({ status }) => status === true)
    : Boolean(reply.data) || reply.success !== false)

export function importOutcome(reply: ImportReply): Display {
  const heading = reply.message ? [reply.message] : []
  const lines = linesOf(reply)
  const texts = (rows: typeof lines) => rows.map(({ message }) => message ?? '')
  if (!isImported(reply)) return { multiError: [...heading, ...texts(lines)] }
  const failed = ['error', 'warning'].includes(reply.status ?? '') ? lines.filter(({ status }) => status !== true) : []
  const taken = texts(lines.filter((line) => !failed.includes(line)))
  if (!failed.length) return { multiSuccess: [...heading, ...taken] }
  return { multiMessage: [...heading, ...texts(failed), LANG.FOLLOWING_ARE_SUCCESSES_LINE, ...taken] }
}
