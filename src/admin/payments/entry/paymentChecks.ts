import { parseAmount, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import type { Check } from '@/common/ui/inputs/checks'
import type { Draft } from './paymentBody'
import { isChequeOrDD, isCustomMandatoryMode, isNote, needsNumber, type PaymentEntry } from './paymentEntry'

export function paymentChecks(draft: Draft): Check[] {
  const { kind, entry, unit, split } = draft
  return [
    [globalCons.multipleBillType && !split && !entry.bill_type, LANG.PLEASE_SELECT_BILL_PLAN, 'bill_type'],
    [!unit?.flat_no, LANG.PLEASE_SELECT_UNIT_NO, 'unit'],
    [!entry.transaction_date_time, LANG.PLEASE_SELECT_TRANSCTION_DATE, 'transaction_date_time'],
    ...(isNote(kind) ? [] : instrumentChecks(entry)),
    ...createAmountChecks(draft),
  ]
}

const instrumentChecks = ({ mode, o_date, o_bank, o_number }: PaymentEntry): Check[] => [
  [!mode, LANG.SELECT_PAYMENT_MODE, 'mode'],
  [isChequeOrDD(mode) && !o_date, LANG.PLEASE_SELECT_CHEQUE_DATE, 'o_date'],
  [isChequeOrDD(mode) && !o_bank, LANG.PLEASE_SELECT_BANK, 'o_bank'],
  [needsNumber(mode) && !o_number, LANG.PLEASE_ENTER_VALID_CHEQUE_DD_NUMBER, 'o_number'],
  [isCustomMandatoryMode(mode) && !o_bank, LANG.PLEASE_SELECT_BANK_NAME, 'o_bank'],
]

export function createAmountChecks({ entry, items = [] }: Draft): Check[] {
  const paid = parseAmount(entry.amount)
  const exceeds = (field: 'amt' | 'tax', whole: number) =>
    items.length > 0 && sumAmounts([...items.map((row) => row[field]), -whole]) > 0
  return [
    [
      paid >= 0 && exceeds('amt', paid),
      LANG.TOTAL_CHARGES_AMOUNT_SHOULD_BE_LESS_THAN_OR_EQUAL_TO_PAYMENT_AMOUNT,
      'amount',
    ],
    [
      entry.tax !== undefined && exceeds('tax', entry.tax),
      LANG.TOTAL_CHARGES_TAX_SHOULD_BE_LESS_THAN_OR_EQUAL_TO_PAYMENT_TAX,
      'tax',
    ],
    [paid < 0, LANG.AMOUNT_MUST_NOT_BE_NEGATIVE, 'amount'],
  ]
}
