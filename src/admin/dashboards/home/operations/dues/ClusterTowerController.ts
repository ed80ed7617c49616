import { formatDate } from '@/common/format/dates'
import { formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import type { Column } from '@/common/ui/lists/Column'
import { Pages } from '@/common/ui/lists/Pages'

/** A bill, a payment, or a unit's balance. */
interface AmountRow {
  flat_no?: string
  date?: string
  bill_date?: string
  transaction_date_time?: string
  amount?: Amount
  tax?: Amount
}

const WHOLE_SOCIETY = '--ALL--'

const colSD: Column<AmountRow>[] = [
  { key: 'flat_no', label: LANG.UNIT },
  { key: 'date', label: LANG.DATE, text: (row) => formatDate(row.date ?? row.bill_date ?? row.transaction_date_time) },
  amountColumn('amount', LANG.AMOUNT),
]

const colCT: Column<AmountRow>[] = [
  ...colSD,
  amountColumn('tax', LANG.TAX),
  amountColumn('total', LANG.TOTAL_AMOUNT, ({ amount, tax }: AmountRow) => sumAmounts([amount, tax])),
]

const LIST_OPTIONS = {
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

export type ListName = keyof typeof LIST_OPTIONS

/** The total amount of each list. */
type Summary = Partial<Record<ListName, Amount>>

function requestList({ name, clusterTower }: { name: ListName; clusterTower: string }, page: number, size: number) {
  const [societyPath, clusterTowerPath] = LIST_OPTIONS[name].paths
  return DataService.getRequest(
    (clusterTower === WHOLE_SOCIETY ? societyPath : clusterTowerPath + encodedPath`/${clusterTower}`) +
      encodedPath`/${page}/${size}`,
  )
}

const requestBillingSummary = (clusterTower: string) =>
  DataService.getRequest<ApiReply<Summary>>(
    clusterTower === WHOLE_SOCIETY
      ? 'billing/summary/society'
      : encodedPath`billing/summary/clusterTower/${clusterTower}`,
  )

/** The current bills, payments, dues and surpluses of the society, or of one cluster or tower. */
export class ClusterTowerController extends Controller {
  clusterTower = WHOLE_SOCIETY
  shownList: ListName = 'billAmt'
  readonly tabs = Object.entries(LIST_OPTIONS).map(([key, { label }]) => ({ key: key as ListName, label }))
  readonly clusterTowerSummary = this.addController(
    new LoadedRecord(
      () => requestBillingSummary(this.clusterTower),
      ({ data }) => (typeof data === 'object' ? data : undefined),
    ),
  )
  readonly pages = this.addController(
    new Pages<AmountRow, Parameters<typeof requestList>[0]>(requestList, { size: 20 }),
  )

  get listOptions() {
    return LIST_OPTIONS[this.shownList]
  }

  get totalFacts() {
    const summary = this.clusterTowerSummary.value
    return this.tabs.map(({ key, label }) => ({
      label,
      text: summary?.[key] == null ? '-' : formatMoney(summary[key]),
    }))
  }

  override start(): void {
    void this.getclusterTowerSummary()
  }

  async getclusterTowerSummary(clusterTower?: string): Promise<void> {
    this.clusterTower = clusterTower || WHOLE_SOCIETY
    await Promise.all([this.clusterTowerSummary.load(), this.showList(this.shownList)])
  }

  showList(name: ListName): Promise<void> {
    this.shownList = name
    this.pages.clear()
    return this.pages.search({ name, clusterTower: this.clusterTower })
  }

  async reload(): Promise<void> {
    await Promise.all([this.clusterTowerSummary.load(), this.pages.reload()])
  }
}
