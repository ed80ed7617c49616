import { getOwedAmount, type OutstandingRecord, type OutstandingRow } from '@/admin/books/Outstanding'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getNameTable } from '@/common/society/globalCons'

type PlanOutstandingRecord = OutstandingRecord & { bill_type?: number | null }

function toOutstandingRow(record: PlanOutstandingRecord): OutstandingRow {
  const id = record.bill_type
  const plan = id ? { id, name: getNameTable('billTypeById')[id] ?? String(id) } : undefined
  return { plan, record: { ...record, balance: getOwedAmount(record) }, errors: [], loading: false }
}

/** Loads what a unit owes for all its plans, in one request. */
export class AllPlansOutstanding extends Controller {
  rows: OutstandingRow[] = []

  /** If `cache` is 0, the service calculates the amounts again. */
  async load({ id }: { id: number }, cache: 0 | 1): Promise<void> {
    this.clear()
    const request = DataService.getRequest(encodedPath`getAllBillTypeOutstandingBalance/${id}`, { cache })
    const outcome = await this.getReplyOrFailureReason('dues', request, containsList)
    if (!outcome) return
    const rows = parseListReply<PlanOutstandingRecord>(outcome.reply).rows.map(toOutstandingRow)
    this.rows = rows.length ? rows : [{ errors: [outcome.reason ?? LANG.NO_RECORD_FOUND], loading: false }]
  }

  clear(): void {
    this.cancelReadsAndTimers('dues')
    this.rows = []
  }
}
