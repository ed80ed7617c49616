import { formatMoney, sumAmounts } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { toCollectionRows, requestPaymentAnalytics } from './collection'

/** Shows how much of a month's bills was paid. */
export class CollectionController extends Controller {
  /** "YYYY-MM". */
  month?: string | null
  readonly paymentAnalytic = this.addController(
    new LoadedRecord(
      () => requestPaymentAnalytics(this.month),
      ({ data }) => (typeof data === 'object' ? toCollectionRows(data) : undefined),
    ),
  )

  get totalTexts() {
    const rows = this.paymentAnalytic.value ?? []
    const [collected, due] = [sumAmounts(rows.map((row) => row[1])), sumAmounts(rows.map((row) => row[3]))]
    return [
      [LANG.BILLED, formatMoney(sumAmounts([collected, due]))],
      [LANG.COLLECTION, formatMoney(collected)],
      [LANG.AMOUNT_DUE_SHORT, formatMoney(due)],
    ] as const
  }

  override start(): void {
    void this.paymentAnalytic.load()
  }

  async paymentAnalytics(month?: string | null): Promise<void> {
    this.month = month
    await this.paymentAnalytic.load()
  }
}
