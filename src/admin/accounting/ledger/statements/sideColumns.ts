import type { Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { amountColumn } from '@/common/ui/lists/amountColumn'

export interface Sided {
  /** "DR" or "CR". */
  type?: string
  amount: Amount
}

const amountOn = (side: string) => (row: Sided) => (row.type === side ? row.amount : undefined)

/** A debit and a credit column. They add themselves up, unless they are given their totals. */
export const sideColumns = <Row extends Sided>(debit?: string, credit?: string) => [
  amountColumn<Row>('amount_dr', LANG.DEBIT_SIDE, amountOn('DR'), { total: debit ?? true }),
  amountColumn<Row>('amount_cr', LANG.CREDIT_SIDE, amountOn('CR'), { total: credit ?? true }),
]
