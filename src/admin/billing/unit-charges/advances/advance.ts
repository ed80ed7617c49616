import { addChoiceIfMissing } from '@/admin/blocks/labels'
import { advanceCharges, charges } from '@/admin/books/charge'
import { getYMD } from '@/common/format/calendarDays'
import { formatServerTime } from '@/common/format/dates'
import { parseAmount, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Check } from '@/common/ui/inputs/checks'
import type { Answers, Fields } from '@/common/ui/inputs/fields'
import { getUnitChoicesWithUserIds } from '@/common/ui/inputs/unitChoice'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

/** What a unit has paid in advance for one charge. */
export interface Advance {
  id: number
  user_id: number
  charge_id: number
  total_advance: Amount
  balance: Amount
  cycle_amount: Amount
  /** A fixed advance can have an end date, and its balance always equals its total. */
  is_fixed: Flag
  start_date: string | null
  end_date: string | null
  remarks?: string | null
  updated_at?: string
}

export type AdvanceForm = Answers<ReturnType<typeof createAdvanceFields>>

export interface UnitAndCharge {
  user_id?: number
  charge_id?: number | string
}

/** Returns the charge's name, even if the society no longer takes advances for the charge. */
export const getChargeName = (id: UnitAndCharge['charge_id']) => advanceCharges.getName(id) || charges.getName(id)

export function createUnitAndChargeFields({ user_id, charge_id }: UnitAndCharge, disabled = false) {
  const field = { type: 'search', required: LANG.PLEASE_SELECT_UNIT_CHARGE, disabled } as const
  return {
    user_id: { ...field, label: LANG.UNIT, choices: getUnitChoicesWithUserIds(), initialValue: user_id },
    charge_id: {
      ...field,
      label: LANG.CHARGE,
      choices: addChoiceIfMissing(advanceCharges.choices, charge_id, getChargeName(charge_id)),
      initialValue: charge_id,
    },
  } satisfies Fields
}

export function createAdvanceFields(row: Partial<Advance>) {
  return {
    ...createUnitAndChargeFields(row, Boolean(row.id)),
    total_advance: {
      type: 'amount',
      label: LANG.TOTAL_ADVANCE,
      required: true,
      initialValue: row.total_advance ?? undefined,
    },
    balance: { type: 'amount', label: LANG.BALANCE, initialValue: row.balance ?? undefined },
    cycle_amount: { type: 'amount', label: LANG.PER_CYCLE_AMOUNT, initialValue: row.cycle_amount ?? undefined },
    start_date: { type: 'date', label: LANG.START_DATE, required: true, initialValue: getYMD(row.start_date) },
    is_fixed: { type: 'checkbox', label: LANG.IS_FIXED_CHARGE, initialValue: isFlagSet(row.is_fixed) },
    end_date: {
      type: 'date',
      label: LANG.END_DATE,
      initialValue: getYMD(row.end_date),
      isVisible: (form) => form.is_fixed,
    },
  } satisfies Fields
}

export const createAdvanceChecks = ({
  balance,
  total_advance,
  is_fixed,
  start_date,
  end_date,
}: AdvanceForm): Check[] => [
  [
    sumAmounts([balance, -parseAmount(total_advance)]) > 0,
    LANG.BALANCE_MUST_BE_LESS_THAN_OR_EQUAL_TO_TOTAL_ADVANCE,
    'balance',
  ],
  [
    is_fixed && end_date && end_date < start_date,
    LANG.END_DATE_MUST_BE_GREATER_THAN_OR_EQUAL_TO_START_DATE,
    'end_date',
  ],
]

export const createAdvanceBody = (form: AdvanceForm, stored?: Advance) => ({
  ...stored,
  ...form,
  balance: form.is_fixed ? form.total_advance : form.balance,
  cycle_amount: form.cycle_amount ?? 0,
  is_fixed: Number(form.is_fixed),
  end_date: (form.is_fixed && form.end_date) || null,
})

const SHARED_COLUMNS: Column<Advance>[] = [
  { key: 'charge_name', label: LANG.CHARGE_NAME, text: ({ charge_id }) => getChargeName(charge_id) },
  amountColumn('total_advance', LANG.TOTAL_ADVANCE),
  amountColumn('balance', LANG.BALANCE),
  dateColumn('start_date', LANG.START_DATE),
  dateColumn('end_date', LANG.END_DATE),
]

export const ADVANCE_COLUMNS: Column<Advance>[] = [
  { key: 'flat_no', label: LANG.UNIT_NO, text: ({ user_id }) => globalCons.flat?.[user_id] ?? '' },
  ...SHARED_COLUMNS,
  amountColumn('cycle_amount', LANG.PER_CYCLE_AMOUNT),
]

export const HISTORY_COLUMNS: Column<Advance>[] = [
  ...SHARED_COLUMNS,
  dateColumn('updated_at', LANG.LAST_UPDATED, formatServerTime),
  { key: 'remarks', label: LANG.REMARKS, wide: true },
]
