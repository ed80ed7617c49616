import { money, sum } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { Loaded } from '@/common/screen/Loaded'
import { collectionRows, getPaymentAnalytics } from './collection'

/** How much of a billing month has come in. */
export class CollectionController extends Controller {
  /** "YYYY-MM". */
  month?: string | null
  readonly paymentAnalytic = this.has(
    new Loaded(
      () => getPaymentAnalytics(this.month),
      ({ data }) => (typeof data === 'object' ? collectionRows(data) : undefined),
    ),
  )

  get totals() {
    const rows = this.paymentAnalytic.value ?? []
    const [collected, due] = [sum(rows.map((row) => row[1])), sum(rows.map((row) => row[3]))]
    return [
      [LANG.BILLED, money(sum([collected, due]))],
      [LANG.COLLECTION, money(collected)],
      [LANG.AMOUNT_DUE_SHORT, money(due)],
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
