import { banks } from '@/admin/books/bank'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import { validateForm } from '@/common/ui/inputs/checks'
import { Pages } from '@/common/ui/lists/Pages'
import { Table } from '@/common/ui/lists/Table'
import { queryString } from '@/common/ui/search/queryString'
import {
  createSearchInputs,
  createPeriodInputs,
  type SearchKind,
  type SearchValue,
} from '@/common/ui/search/searchKinds'
import type { PaymentRow } from '../paymentRow'
import { ITEMS_PER_PAGE, loadPaymentPage, type PaymentFilters, type PaymentSearch } from './paymentSearch'
import { initSapCode } from './sapCodes'

/** Searches and lists the recorded payments, debit notes and credit notes. */
export class PaymentListController extends Controller {
  readonly pages = this.addController(new Pages<PaymentRow, PaymentSearch>(loadPaymentPage, { size: ITEMS_PER_PAGE }))
  readonly table = new Table(() => this.pages.rows, { pageSize: Infinity })
  readonly filter: PaymentFilters = { searchByDrCr: '' }
  search?: PaymentSearch
  /** The unit that was last used in a search or a payment request. */
  selectedResident?: string

  get options(): SearchKind[] {
    const unitInputs = createSearchInputs('Flat', globalCons.users)
    const dayChoices = [7, 30, 90].map((days) => ({ value: days, label: insertValues(LANG.LAST_COUNT_DAYS, { days }) }))
    return [
      { kind: 'Flat', label: LANG.UNIT_NO, inputs: unitInputs },
      { kind: 'Date', label: LANG.TRANSACTION_DATE, inputs: createPeriodInputs() },
      { kind: 'Cheque', label: LANG.LATEST_CHEQUE, inputs: [{ ...unitInputs[0]!, label: LANG.UNIT_NO }] },
      { kind: 'ChequeBounce', label: LANG.BOUNCED_CHEQUES, inputs: createPeriodInputs() },
      {
        kind: 'Days',
        label: LANG.RECENT_PAYMENTS,
        inputs: [{ type: 'choice', label: LANG.DURATION, choices: dayChoices, value: 30, searchesOnChange: true }],
      },
      { kind: 'Month', label: LANG.CURRENT_MONTH, inputs: [] },
    ]
  }

  getPreviousPayments(days: number): Promise<void> {
    return this.searchItems('Days', [days])
  }

  init(): Promise<void> {
    return this.searchItems('Month', [])
  }

  async searchItems(kind: string, enteredValues: readonly SearchValue[]): Promise<void> {
    // The searches by unit and by cheque need only the first value. A suggested unit also has a second one (0).
    const values = kind === 'Flat' || kind === 'Cheque' ? enteredValues.slice(0, 1) : enteredValues
    const { query, message = '' } = queryString(kind, values)
    if (
      kind !== 'Month' &&
      !validateForm([
        [!values.length, LANG.PLEASE_SELECT_INPUT],
        [!query, message],
      ])
    )
      return
    if (kind === 'Flat') this.selectedResident = String(values[0])
    if ((kind === 'ChequeBounce') !== this.showsBouncedCheques) this.pages.clear()
    this.table.picked = []
    this.table.setFilter('')
    this.search = { kind, values, ...this.filter }
    await Promise.all([this.pages.search(this.search), ignoreFailure(banks.load()), initSapCode()])
  }

  /** The list shows bounced cheques, which have other columns than payments. */
  get showsBouncedCheques(): boolean {
    return this.search?.kind === 'ChequeBounce'
  }

  reload(): Promise<void> {
    return this.pages.reload()
  }

  /** Removes a deleted payment immediately. The service still returns it for a moment, so the reload is delayed. */
  removeRowAndReloadLater({ id }: PaymentRow): void {
    this.pages.rows = this.pages.rows.filter((row) => row.id !== id)
    this.runLater('reload', 3000, this.reload)
  }
}
