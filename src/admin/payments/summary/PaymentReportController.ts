import { getCurrYM } from '@/common/format/billingMonths'
import { parseJsonList } from '@/common/format/parseJson'
import { sumAmounts, type Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { validateForm } from '@/common/ui/inputs/checks'
import { Table } from '@/common/ui/lists/Table'
import { queryString } from '@/common/ui/search/queryString'
import type { Search, SearchValue } from '@/common/ui/search/searchKinds'
import { paymentModes, type MainApiPayment } from '../changes/mainApiPayment'
import { PAYMENT_WRITE_OPTIONS } from '../paymentRow'

type AmountRows = { amount?: Amount }[]

interface SummaryReply {
  paymentSummary?: AmountRows
  paymentDetail?: MainApiPayment[]
  paymentSummaryByMonth?: AmountRows
  paymentDetailByMonth?: MainApiPayment[]
  paymentByCash?: AmountRows
  paymentByCheque?: AmountRows
}

export interface TowerSums {
  tower: string
  amt: number
  cheq: number
  cash: number
}

const getTotalAmount = (rows: AmountRows = []) =>
  sumAmounts((getRowsIfList<AmountRows[number]>(rows) ?? [rows].flat()).map((row) => row?.amount))

function parsePaymentSummary(reply: SummaryReply) {
  const summaryRows = reply.paymentSummary ?? reply.paymentSummaryByMonth
  if (!summaryRows) return undefined
  const paymentRows = reply.paymentSummary ? reply.paymentDetail : reply.paymentDetailByMonth
  return {
    paySummary: getTotalAmount(summaryRows),
    payCash: getTotalAmount(reply.paymentByCash),
    payCheque: getTotalAmount(reply.paymentByCheque),
    rows: summaryRows.length !== 0 ? parseJsonList(paymentRows) : [],
  }
}

const getTower = ({ flat_no }: MainApiPayment) =>
  String(flat_no ?? '')
    .charAt(0)
    .toUpperCase()

const isCheque = ({ payment_mode }: MainApiPayment) => paymentModes.getName(payment_mode) === 'Cheque'

/** A payment summary from the main API. Each tower has one total for cheques and one for all other payment modes. */
export class PaymentReportController extends Controller {
  search: Search = { kind: 'YearMonth', values: [getCurrYM()] }
  readonly summary = this.addController(
    new LoadedRecord(
      () => this.loadSummaryAndPaymentModes(),
      parsePaymentSummary,
      parsePaymentSummary({ paymentSummary: [] }),
    ),
  )
  readonly table = new Table(() => this.summary.value?.rows ?? [])

  get towers(): TowerSums[] {
    const rows = this.table.getRows()
    return [...new Set(rows.map(getTower))].sort().map((tower) => {
      const towerRows = rows.filter((row) => getTower(row) === tower)
      return {
        tower,
        amt: getTotalAmount(towerRows),
        cheq: getTotalAmount(towerRows.filter(isCheque)),
        cash: getTotalAmount(towerRows.filter((row) => !isCheque(row))),
      }
    })
  }

  override start(): void {
    void this.summary.load()
  }

  async searchItems(kind: string, values: readonly SearchValue[]): Promise<void> {
    const { query, message = '' } = queryString(kind, values)
    if (!validateForm([[!query, message]])) return
    this.search = { kind, values }
    this.table.goToPage(1)
    await this.summary.load()
  }

  async upload(file: File): Promise<void> {
    await this.sendWrite(
      'upload',
      () => DataService.uploadCSVRequest('sendPaymentReport', file, { msg: 'Payment-Report!' }),
      PAYMENT_WRITE_OPTIONS,
    )
  }

  /** Also loads the payment modes. Without their names, every cheque would count as cash. */
  private async loadSummaryAndPaymentModes(): Promise<SummaryReply> {
    const { kind, values } = this.search
    const path =
      (kind === 'Date' ? 'reportPaymentDetail' : 'reportPaymentDetailByMonth') + queryString(kind, values).query
    const [reply] = await Promise.all([DataService.getRequest<SummaryReply>(path), paymentModes.load()])
    return reply
  }
}
