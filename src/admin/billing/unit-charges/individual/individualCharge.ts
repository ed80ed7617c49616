import { cycles } from '@/admin/books/cycle'
import { getPlanName } from '@/admin/books/usablePlans'
import type { CustomValues } from '@/admin/custom-forms/customInputs'
import { parseJsonObject } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import type { ApiReply } from '@/common/http/reply'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Check } from '@/common/ui/inputs/checks'
import type { Fields } from '@/common/ui/inputs/fields'
import type { Display } from '@/common/ui/messages'

/** Whether a unit pays a charge that is switched on for each unit separately, and for how many items or persons. */
export interface IndividualCharge {
  id?: number | null
  user_id: number
  flat_no: string
  billing_charges_id?: number | null
  /** Only set if the charge is not billed in every cycle. */
  billing_cycle_id?: number | null
  active: Flag
  no_of_unit?: number | string | null
  remarks?: string | null
  data?: CustomValues | string | null
}

export const parseCustomValues = ({ data }: IndividualCharge) => parseJsonObject<CustomValues>(data)

/** Each plan has its own cycle for a month, so the label also names the plan. */
const getCycleChoices = () =>
  cycles.rows.map(({ id, bill_type }) => ({
    value: id,
    label: [cycles.getName(id), getPlanName(bill_type)].filter(Boolean).join(' - '),
  }))

export const createIndividualChargeFields = (
  { active, billing_cycle_id, no_of_unit, remarks }: IndividualCharge,
  isPerCycle: boolean,
) =>
  ({
    active: { type: 'checkbox', label: LANG.ACTIVE, initialValue: isFlagSet(active) },
    billing_cycle_id: {
      type: 'choice',
      label: LANG.BILLING_CYCLE,
      choices: getCycleChoices(),
      initialValue: Number(billing_cycle_id) || undefined,
      isVisible: () => !isPerCycle,
    },
    no_of_unit: { type: 'number', label: LANG.NO_UNIT_PERSON, min: 0, initialValue: no_of_unit ?? undefined },
    remarks: { type: 'lines', label: LANG.REMARKS, initialValue: remarks ?? '' },
  }) as const satisfies Fields

export const createIndividualChargeChecks = (
  { active, billing_cycle_id, no_of_unit }: IndividualCharge,
  isPerCycle: boolean,
): Check[] => [
  [isFlagSet(active) && !isPerCycle && !billing_cycle_id, LANG.BILLING_CYCLE_OF_ENTRY_NEEDED, 'billing_cycle_id'],
  [isFlagSet(active) && !Number(no_of_unit), `${LANG.PLEASE_SELECT_INPUT} ${LANG.NO_UNIT_PERSON}`, 'no_of_unit'],
]

export function createIndividualChargeBody(entry: IndividualCharge, chargeId: number) {
  const { id, user_id, billing_cycle_id, active, no_of_unit, remarks } = entry
  const billing_charges_id = entry.billing_charges_id || chargeId
  const data = parseCustomValues(entry) ?? entry.data
  return {
    data: JSON.stringify([{ id, user_id, billing_charges_id, billing_cycle_id, active, no_of_unit, remarks, data }]),
  }
}

/** Contains a result for each row of the sheet. Some rows can be imported while others fail. */
type ImportReply = ApiReply & { success?: boolean }

function parseImportRows({ data }: ImportReply) {
  const rows: (string | { status?: boolean; message?: string })[] = Object.values(data ?? {}).flat()
  return rows.map((row) => (typeof row === 'string' ? { message: row } : row))
}

export const hasImportedRows = (reply: ImportReply) =>
  reply.message !== 'Validation Error' &&
  (['error', 'warning'].includes(reply.status ?? '')
    ? parseImportRows(reply).some(({ status }) => status === true)
    : Boolean(reply.data) || reply.success !== false)

export function createImportMessages(reply: ImportReply): Display {
  const heading = reply.message ? [reply.message] : []
  const lines = parseImportRows(reply)
  const getTexts = (rows: typeof lines) => rows.map(({ message }) => message ?? '')
  if (!hasImportedRows(reply)) return { multiError: [...heading, ...getTexts(lines)] }
  const failedRows = ['error', 'warning'].includes(reply.status ?? '')
    ? lines.filter(({ status }) => status !== true)
    : []
  const importedTexts = getTexts(lines.filter((line) => !failedRows.includes(line)))
  if (!failedRows.length) return { multiSuccess: [...heading, ...importedTexts] }
  return { multiMessage: [...heading, ...getTexts(failedRows), LANG.FOLLOWING_ARE_SUCCESSES_LINE, ...importedTexts] }
}
