import { formatDate } from '@/common/format/dates'
import { formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/Loaded'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { Pages } from '@/common/ui/lists/Pages'

/** A bill, a payment, or a unit's balance. */
interface Line {
  flat_no?: string
  date?: string
  bill_date?: string
  transaction_date_time?: string
  amount?: Amount
  tax?: Amount
}

const WHOLE_SOCIETY = '--ALL--'

const colSD: Column<Line>[] = [
  { key: 'flat_no', label: LANG.UNIT },
  { key: 'date', label: LANG.DATE, text: (row) => formatDate(row.date ?? row.bill_date ?? row.transaction_date_time) },
  amountColumn('amount', LANG.AMOUNT),
]

const colCT: Column<Line>[] = [
  ...colSD,
  amountColumn('tax', LANG.TAX),
  amountColumn('total', LANG.TOTAL_AMOUNT, ({ amount, tax }: Line) => sumAmounts([amount, tax])),
]

/** Each with its path for the whole society, and for one cluster or tower. */
const LISTS = {
  billAmt: {
    label: LANG.BILLS,
    columns: colCT,
    paths: ['billing/billsBySociety/current', 'billing/billsByClusterTower/current'],
  },
  payAmt: {
    label: LANG.PAYMENTS,
    columns: colCT,
    paths: ['paymentsBySociety/current', 'paymentsByClusterTower/current'],
  },
  due: {
    label: LANG.AMOUNT_DUE_SHORT,
    columns: colSD,
    paths: ['societySurplusDueList/due', 'clusterTowerSurplusDueList/due'],
  },
  surplus: {
    label: LANG.SURPLUS,
    columns: colSD,
    paths: ['societySurplusDueList/surplus', 'clusterTowerSurplusDueList/surplus'],
  },
} as const

export type ListName = keyof typeof LISTS

/** The total of each list, under its name. */
type Summary = Partial<Record<ListName, Amount>>

function getList({ name, of }: { name: ListName; of: string }, page: number, size: number) {
  const [ofSociety, ofPart] = LISTS[name].paths
  return DataService.getRequest(
    (of === WHOLE_SOCIETY ? ofSociety : ofPart + encodedPath`/${of}`) + encodedPath`/${page}/${size}`,
  )
}

const getSummary = (of: string) =>
  DataService.getRequest<ApiReply<Summary>>(
    of === WHOLE_SOCIETY ? 'billing/summary/society' : encodedPath`billing/summary/clusterTower/${of}`,
  )

/** The current bills, payments, dues and surpluses of the society, or of one cluster or tower. */
export class ClusterTowerController extends Controller {
  clusterTower = WHOLE_SOCIETY
  listed: ListName = 'billAmt'
  readonly tabs = Object.entries(LISTS).map(([key, { label }]) => ({ key: key as ListName, label }))
  readonly clusterTowerSummary = this.addController(
    new LoadedRecord(
      () => getSummary(this.clusterTower),
      ({ data }) => (typeof data === 'object' ? data : undefined),
    ),
  )
  readonly pages = this.addController(new Pages<Line, Parameters<typeof getList>[0]>(getList, { size: 20 }))

  get list() {
    return LISTS[this.listed]
  }

  get totals() {
    const summary = this.clusterTowerSummary.value
    return this.tabs.map(({ key, label }) => ({
      label,
      text: summary?.[key] == null ? '-' : formatMoney(summary[key]),
    }))
  }

  override start(): void {
    void this.getclusterTowerSummary()
  }

  async getclusterTowerSummary(item?: string): Promise<void> {
    this.clusterTower = item || WHOLE_SOCIETY
    await Promise.all([this.clusterTowerSummary.load(), this.showList(this.listed)])
  }

  showList(name: ListName): Promise<void> {
    this.listed = name
    this.pages.clear()
    return this.pages.search({ name, of: this.clusterTower })
  }

  async reload(): Promise<void> {
    await Promise.all([this.clusterTowerSummary.load(), this.pages.reload()])
  }
}
