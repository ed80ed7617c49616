import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { isSuccess, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { getErrorText } from '@/common/http/reportError'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { createSeriesChart } from './charts'
import { BLUE, GREEN } from './chartHelpers'
import type { NumberOrText } from './periods'
import { Widgets } from './Widgets'

type DebtAgeRow = Record<string, Amount>

interface InvoiceRow {
  bill_type_name: string
  bill_total: Amount
  total_payment: Amount
}

const AGE_RANGE_KEYS = ['0 - 30 days', '31 - 60 days', '61 - 90 days', '90+ days']

const createPoint = (value: Amount) => ({ value: parseAmount(value), note: formatMoney(value, { decimals: 0 }) })

/** The last row contains the totals. */
function createDebtAgeChart(rows: DebtAgeRow[]) {
  const totals = rows.at(-1)
  const ages = totals ? AGE_RANGE_KEYS : []
  return createSeriesChart({
    ...{ kind: 'columns', title: LANG.AGE_SUMMARY, height: 275 },
    labels: ages.map((_, at) => insertValues(LANG.UNDER_SO_MANY_DAYS, { days: 30 * (at + 1) })),
    series: [{ colour: BLUE, points: ages.map((age) => createPoint(totals?.[age])) }],
  })
}

const createInvoiceChart = (rows: InvoiceRow[]) =>
  createSeriesChart({
    ...{ kind: 'columns', title: LANG.INVOICE_VS_COLLECTION, height: 280 },
    ...{ valueTitle: LANG.AMOUNT, categoryTitle: LANG.INVOICE_TYPES },
    labels: rows.map(({ bill_type_name }) => bill_type_name),
    series: [
      { name: LANG.INVOICE, colour: BLUE, points: rows.map(({ bill_total }) => createPoint(bill_total)) },
      { name: LANG.COLLECTION, colour: GREEN, points: rows.map(({ total_payment }) => createPoint(total_payment)) },
    ],
  })

/** What was billed, collected and is still due. */
export class BillingWidgets extends Widgets {
  getAgeSummaryData: DebtAgeRow[] = []
  selectedBillType: { type: string; billType?: NumberOrText; pos_pre?: string; from_date?: string; to_date?: string } =
    {
      type: 'all',
    }
  userBillType: InvoiceRow[] = []
  showBillChrt = false
  billCollection: object[] = []
  /** The error message of the service, which is shown instead of the rows. */
  billCollectionMsg = ''

  readonly kpiBill_ageSummary = this.createWidget({
    chartId: 'kpi-bill-age-summary',
    request: () => {
      const plan = this.host._component_data.bill_kpi_billType || this.billPlans[0]
      const bill_type = typeof plan === 'object' ? plan.id : plan
      return DataService.getRequest('v2/getAging', { bill_type, export: 0, days: 90, interval: 30, amount: 0 })
    },
    handleReply: ({ data = [] }: ApiReply) => (this.getAgeSummaryData = getRowsOrThrow<DebtAgeRow>(data)),
    createChart: createDebtAgeChart,
  })

  /** The plans from which the person can choose in the filters. */
  get billPlans() {
    return (globalCons.bill_type ?? []).map(({ id, name }) => ({ id, name }))
  }

  /**
   * Calculated here, because the filter `sumOfValue`, which a dashboard component's HTML could use, cuts off decimals.
   */
  get invoiceTotals() {
    if (!this.userBillType.length) return undefined
    const billed = sumAmounts(this.userBillType.map(({ bill_total }) => bill_total))
    const collected = sumAmounts(this.userBillType.map(({ total_payment }) => total_payment))
    return { billed, collected, balance: sumAmounts([billed, -collected]) }
  }

  async invoiceSummary(): Promise<void> {
    const { pos_pre, billType, from_date, to_date } = this.selectedBillType
    const query = { Pos_Pre: pos_pre || '', Bill_type: billType || 'all', from: from_date || '', to: to_date || '' }
    try {
      const rows = await this.host.getListOrThrow<InvoiceRow>(
        'kpi-invoice',
        DataService.getRequest('billpaymentanalytics', query),
      )
      if (!rows) return
      this.getBillingAndCollection({ status: 'success', data: rows })
      this.userBillType = rows
      this.drawChart('kpi-invoice', createInvoiceChart(rows))
    } catch (error) {
      this.getBillingAndCollection({ status: 'error', message: getErrorText(error) })
      throw error
    }
  }

  /** Receives the reply of `invoiceSummary`, so that one request provides the data for two components. */
  getBillingAndCollection(reply: ApiReply<object[]>): void {
    this.billCollection = (isSuccess(reply) && reply.data) || []
    this.billCollectionMsg = (!isSuccess(reply) && reply.message) || ''
  }

  filterBillPlan(): Promise<void> {
    return this.invoiceSummary()
  }
}
