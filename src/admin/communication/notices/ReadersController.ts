/*
 * Loads the readers of one notice and derives from them how many people have and have not read it.
 * A successful `getReadBy` replaces the notice and its readers together, and the counts, the table
 * and the lookup by flat all work on that shared list.
 */
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { globalCons } from '@/common/society/globalCons'
import { Table } from '@/common/ui/lists/Table'
import { getRecipientCount, type NoticeRow } from './noticeRecord'

export interface Reader {
  flat_no?: string | null
  name?: string | null
  created_at?: string | null
}

/**
 * The text '12' gives 12. A missing count parses to NaN and becomes 0, so it can't spoil the sum
 * of residents and tenants.
 */
const toInteger = (count: unknown) => parseInt(String(count)) || 0

/** Who has read a notice. */
export class ReadersController extends Controller {
  notice?: NoticeRow
  seenNotice: Reader[] = []
  readonly table = new Table(() => this.seenNotice)

  get read_count(): number {
    return this.seenNotice.length
  }

  /** Family members also count as readers, so there can be more readers than recipients. The result is then 0. */
  get unread_count(): number {
    const residentCount = toInteger(globalCons.count.resident) + toInteger(globalCons.tenantCount)
    // A recipient count of 0 means that the notice went to all, so `||` falls back to the
    // residents. With no recipients, 40 residents, 5 tenants and 12 readers, 33 are left.
    return Math.max(0, ((this.notice && getRecipientCount(this.notice)) || residentCount) - this.read_count)
  }

  /** Returns whether the readers could be loaded. */
  async getReadBy(notice: NoticeRow): Promise<boolean> {
    const request = DataService.getRequest('notice/getReadby', { id: notice.id })
    const reply = await this.getAcceptedReply('readers', request, { isAccepted: containsList, failureTone: 'info' })
    if (!reply) return false
    // Assigned only after an accepted reply, so a failed load keeps the previous notice together
    // with its own readers.
    this.notice = notice
    this.seenNotice = parseListReply<Reader>(reply).rows
    this.table.setFilter('')
    return true
  }

  getResidentInfo(unit: string): Reader | undefined {
    // If several readers have the same flat, the last one in the list wins.
    return this.seenNotice.findLast(({ flat_no }) => String(flat_no) === unit)
  }
}
