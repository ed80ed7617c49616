import { getPlanName } from '@/admin/books/usablePlans'
import { formatDate } from '@/common/format/dates'
import { parseAmount, formatMoney, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { describeUnitChoice, getUnitNumberPrefix, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'

/** What a unit owes for one plan. */
export interface Due {
  flat_no: string
  user_id: number
  bill_type?: number | string | null
  name?: string | null
  phone_no?: string | null
  /** The total of the last bill. */
  total_amount?: Amount
  /** What was paid since the last bill. */
  paid_amount?: Amount
  due_amount?: Amount
  current_amount?: Amount
  bill_due_date?: string | null
  bill_id?: number | null
  bill_no?: string | null
}

export interface DueForm {
  /** If nothing is chosen, the search covers all units. */
  units: UnitChoice
  bill_type?: number
  due_amount?: number
  till_date?: string
  /** Whether to find dues below `due_amount` instead of above it. */
  less?: boolean
}

/** An entered 0 is sent as "0.0", because the service treats a plain 0 as "no amount entered". */
export const createDueQuery = ({ units, due_amount, till_date, bill_type, less }: DueForm) => ({
  units: getUnitNumberPrefix(units) || undefined,
  due_amount: due_amount === 0 ? '0.0' : (due_amount ?? 0),
  till_date: till_date ? `${till_date} 23:59:59` : undefined,
  bill_type,
  less: less ? 1 : undefined,
})

export const describeDueSearch = ({ units, bill_type, till_date, due_amount, less }: DueForm) =>
  [
    describeUnitChoice(units),
    getPlanName(bill_type),
    till_date && `${LANG.DUES_TILL_DATE}: ${formatDate(till_date)}`,
    due_amount != null && `${less ? LANG.DUES_BELOW_AMOUNT : LANG.DUE_AMOUNT}: ${formatMoney(due_amount)}`,
  ]
    .filter(Boolean)
    .join(', ')

export const greaterThanComprator = (value: Amount, minimum: Amount) =>
  !parseAmount(minimum) || parseAmount(minimum) <= parseAmount(value)

export const DUE_COLUMNS: Column<Due>[] = [
  { key: 'flat_no', label: LANG.UNIT_NO },
  { key: 'name', label: LANG.NAME },
  { key: 'phone_no', label: LANG.PHONE },
  {
    key: 'plan',
    label: LANG.BILL_PLAN,
    text: (due) => getPlanName(due.bill_type),
    hidden: true,
  },
  { key: 'bill_no', label: LANG.LAST_BILL },
  dateColumn('bill_due_date', LANG.LAST_BILL_DUE_DATE),
  amountColumn<Due>('current_amount', LANG.CURRENT_BILL_AMOUNT),
  amountColumn<Due>('total_amount', LANG.TOTAL_BILL_AMOUNT, undefined, { total: true }),
  amountColumn<Due>('paid_amount', LANG.PAYMENT, undefined, { total: true }),
  amountColumn<Due>('due_amount', LANG.LAST_BILL_DUE, undefined, { total: true }),
]
