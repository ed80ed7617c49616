import { parseJsonList } from '@/common/format/parseJson'
import type { Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import { containsList, isSuccess, parseListReply, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import { amountColumn } from '@/common/ui/lists/amountColumn'
import { dateColumn, type Column } from '@/common/ui/lists/Column'
import type { BillingForm } from '../BillingForm'

/** `ids` is the number of bills of a plan and month. `irns` is the number of those that have an e-invoice number. */
export interface IrnCounts {
  ids: number
  irns: number
}

interface SummaryRow {
  flat_no?: string | null
  bill_no?: string | null
  irn?: string | null
  cur_amt: Amount
  cur_tax: Amount
  url?: string | null
  created_at?: string | null
}

const COLUMNS: Column<SummaryRow>[] = [
  { key: 'flat_no', label: LANG.UNIT, isOneLine: true, text: ({ flat_no }) => flat_no || '-' },
  { key: 'bill_no', label: LANG.BILL_NUMBER, text: ({ bill_no }) => bill_no || '-' },
  {
    key: 'status',
    label: LANG.STATUS,
    text: ({ irn }) => (irn ? LANG.WITH_IRN : LANG.WITHOUT_IRN),
    tone: ({ irn }) => (irn ? 'success' : 'warning'),
  },
  { key: 'irn', label: LANG.IRN, wide: true },
  amountColumn('cur_amt', LANG.AMOUNT),
  amountColumn('cur_tax', LANG.TAX),
  { key: 'url', label: LANG.PDF, text: ({ url }) => (url ? LANG.PDF : ''), href: ({ url }) => url ?? undefined },
  dateColumn('created_at', LANG.GENERATED_AT),
]

export const irnSummaryFunc = ({ bill_type, billCycle }: BillingForm, get_data: 0 | 1) =>
  DataService.getRequest('getIrnGenReport', { bill_type, billing_month: billCycle?.cycle, get_data })

/** The service sends either the number of bills or a list of them. */
const parseCount = (value: unknown) =>
  value instanceof Object ? parseJsonList(value).filter(Boolean).length : Number(value) || 0

export function parseIrnCounts(reply: ApiReply): IrnCounts | undefined {
  const { ids, irns } = (reply.data ?? {}) as Record<string, unknown>
  return isSuccess(reply) ? { ids: parseCount(ids), irns: parseCount(irns) } : undefined
}

const filterSummaryData = (rows: SummaryRow[], unit = '') =>
  rows.filter(({ flat_no }) => (flat_no ?? '').includes(unit))

export function openIrnSummary(form: BillingForm) {
  return showPagedTable<SummaryRow>({
    heading: LANG.BILL_GENERATED,
    columns: COLUMNS,
    unit: 'unit',
    isLoadedWhole: true,
    size: 20,
    async load({ units }) {
      const reply = await irnSummaryFunc(form, 1)
      return containsList(reply) ? filterSummaryData(parseListReply<SummaryRow>(reply).rows, units.unit) : reply
    },
  })
}
