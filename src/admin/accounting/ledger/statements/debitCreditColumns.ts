import type { Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'

export interface DebitOrCredit {
  /** "DR" or "CR". */
  type?: string
  amount: Amount
}

const createSideAmountGetter = (side: string) => (row: DebitOrCredit) => (row.type === side ? row.amount : undefined)

/** `debit` and `credit` are the totals to show. If they are missing, the columns calculate their totals. */
export const createDebitCreditColumns = <Row extends DebitOrCredit>(debit?: string, credit?: string) => [
  amountColumn<Row>('amount_dr', LANG.DEBIT_SIDE, createSideAmountGetter('DR'), { total: debit ?? true }),
  amountColumn<Row>('amount_cr', LANG.CREDIT_SIDE, createSideAmountGetter('CR'), { total: credit ?? true }),
]
