import { lastBillMonth } from '@/admin/books/cycle'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { monthyear } from '@/common/format/billingMonths'
import { formatInputDate } from '@/common/format/dates'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { showMessageOnly } from '@/common/ui/dialogs/details'
import { describeUnitChoice, findTower, type UnitChoice } from '@/common/ui/inputs/unitChoice'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { queryString } from '@/common/ui/search/queryString'
import type { Search, SearchValue } from '@/common/ui/search/searchKinds'
import type { BillPayment } from './charts'

export type UnitBill = BillPayment & { flat_no?: string; name?: string }

type Summary = { reading?: unknown; summary?: unknown }

async function getData(path: string): Promise<unknown> {
  const reply = await DataService.getRequest<{ detail?: unknown }>(path)
  return reply?.detail ?? reply
}

/** The society's consumption and payments month by month, and who has paid the bills of one month. */
export class AdminStatsController extends AdminScreen {
  record: 'yearly' | 'monthly' = 'yearly'
  lastSearch?: Search
  chosenUnits: UnitChoice = {}
  searchDescription = ''
  readonly data = this.addController(
    new LoadedRecord(
      () => DataService.getRequest<Summary>('reportSummary'),
      (reply) => (reply.reading || reply.summary ? reply : undefined),
      {},
    ),
  )
  readonly unitBills = this.addController(new LoadedList<UnitBill, string>(getData))

  override start(): void {
    void this.data.load()
  }

  /** The monthly tab first shows the last month that has bills. */
  async openTab(tab: AdminStatsController['record']): Promise<void> {
    this.record = tab
    if (tab === 'yearly' || this.lastSearch) return
    const month = await this.getResultIfLatest('month', lastBillMonth.load())
    if (month && !this.lastSearch) await this.searchItems('YearMonth', [monthyear(month)!.slice(0, 7)])
  }

  /** Searches for the month in `values` and for `chosenUnits`. For a unit, the service also needs the tower. */
  async searchItems(kind: string, values: readonly SearchValue[]): Promise<void> {
    const { unit, tower = unit && findTower(unit) } = this.chosenUnits
    const { query, message } = queryString(kind, [values[0], tower])
    if (message) return void showMessageOnly(LANG.TITLE_ERR, message)
    this.lastSearch = { kind, values }
    this.searchDescription = [formatInputDate('month', String(values[0])), describeUnitChoice(this.chosenUnits)]
      .filter(Boolean)
      .join(', ')
    await this.unitBills.load(`reportDetail${query}${unit ? encodedPath`/${unit}` : ''}`)
  }
}
