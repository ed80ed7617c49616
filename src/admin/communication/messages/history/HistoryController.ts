import { parseJsonObject } from '@/common/format/decoded'
import { encodedPath, type Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { isNoError, isSuccess, parseListReply, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/Loaded'
import { getSignedInUser } from '@/common/session/session'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Pages } from '@/common/ui/lists/Pages'
import type { Channel } from '../contacts'
import { headIdOf, type Campaign } from './campaignRecord'

export interface HistorySearch {
  status?: string
  /** The tag of the service that sent it, such as billing. */
  service?: string
  keyword?: string
  user?: number
}

const get = <T>(path: string, query?: Query, as?: 'text') =>
  DataService.getMSGRequest<T>(path, { customer_id: getSignedInUser().societyId, ...query }, { replyFormat: as })

/** The preview comes as a page, or as an envelope around one. */
function markupIn(reply: string): string | undefined {
  const envelope = parseJsonObject<ApiReply>(reply)
  if (!envelope) return reply
  return isNoError(envelope) && typeof envelope.data === 'string' ? envelope.data : undefined
}

/** What the message service has sent for the society. */
export class HistoryController extends Controller {
  readonly pages = this.addController(new Pages<Campaign, HistorySearch>(this.getSMSEmails, { size: 20 }))
  readonly recipients = this.addController(
    new LoadedList<Campaign, number>((ref_id) => get(this.listPath, { get_all: 1, ref_id })),
  )
  readonly rendered = this.addController(new LoadedRecord(this.setBladeMessage, markupIn))
  search: HistorySearch = {}
  allStatus: Record<string, number | undefined> = {}
  shown?: Campaign

  constructor(readonly channel: Channel) {
    super()
  }

  private get listPath(): string {
    return this.channel === 'sms' ? 'v1/getsmss' : 'v1/getemails'
  }

  async refresh(): Promise<void> {
    await Promise.all([this.list(this.search), this.getAllStatus()])
  }

  /** Without a status, all are listed. */
  showStatus(status?: string): Promise<void> {
    return this.list({ status, user: this.search.user })
  }

  /** A search by tag or keyword drops the status filter, and one by tag also drops the user. */
  find(kind: string, text: string): Promise<void> {
    return this.list(kind === 'service' ? { service: text } : { keyword: text, user: this.search.user })
  }

  /** With what stands in the box for keywords, which needs no press on "Search" first. */
  showUser(user?: number, keyword = ''): Promise<void> {
    return this.list(keyword ? { keyword, user } : { status: this.search.status, user })
  }

  async getEmailSmsData(entry: Campaign): Promise<void> {
    this.shown = entry
    await Promise.all([this.recipients.load(headIdOf(entry)), this.channel === 'email' && this.rendered.load()])
  }

  /** Asks the carrier again about one SMS. */
  async getStatus(entry: Campaign): Promise<void> {
    const request = DataService.getMSGRequest<ApiReply<{ status?: string }>>(encodedPath`v1/getsmsstatus/${entry.id}`)
    const reply = await this.acceptedReply(`status ${entry.id}`, request, {
      isAccepted: (reply) => Boolean(reply?.data?.status),
    })
    if (reply) entry.status = reply.data!.status
  }

  private getAllStatus(): Promise<void> {
    const ask = () => ignoreFailure(get(`v1/${this.channel}/servicestatus`))
    return this.loadAndShow('counts', ask, (reply) => {
      if (!isSuccess(reply)) return
      const { rows } = parseListReply<{ status: string; count?: number | string }>(reply)
      const countOf = (wanted: string) => Number(rows.find(({ status }) => status === wanted)?.count) || 0
      this.allStatus = Object.fromEntries(['DELIVERED', 'INIT', 'SENT'].map((status) => [status, countOf(status)]))
    })
  }

  private list(search: HistorySearch): Promise<void> {
    this.search = search
    return this.pages.search(search)
  }

  /**
   * `ref_id` 0 lists only campaigns' head entries. It is left out for a user, whose messages are recipients' entries.
   */
  private getSMSEmails({ status, service, keyword, user }: HistorySearch, page_no: number, per_page: number) {
    const query = { per_page, page_no, user_id: user }
    if (keyword) return get(encodedPath`v1/${this.channel}/keyword/${keyword}`, query)
    return get(this.listPath, { ...query, ref_id: user ? undefined : 0, status, tag_like: service || undefined })
  }

  private setBladeMessage(): Promise<string> {
    return get('v1/email/preview', { id: headIdOf(this.shown!) }, 'text')
  }
}
