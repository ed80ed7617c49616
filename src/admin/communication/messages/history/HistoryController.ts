import { parseJsonObject } from '@/common/format/parseJson'
import { encodedPath, type Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { hasNoError, isSuccess, parseListReply, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { getSignedInUser } from '@/common/session/session'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { Pages } from '@/common/ui/lists/Pages'
import type { Channel } from '../contacts'
import { getCampaignId, type CampaignEntry } from './campaignRecord'

export interface HistorySearch {
  status?: string
  /** The message's tag, which names the service that sent it, such as "billing". */
  service?: string
  keyword?: string
  user?: number
}

const requestMessages = <T>(path: string, query?: Query, replyFormat?: 'text') =>
  DataService.getMSGRequest<T>(path, { customer_id: getSignedInUser().societyId, ...query }, { replyFormat })

/** Returns the preview's HTML. The service sends it directly, or as the field `data` of a JSON object. */
function getPreviewHtml(reply: string): string | undefined {
  const parsedReply = parseJsonObject<ApiReply>(reply)
  if (!parsedReply) return reply
  return hasNoError(parsedReply) && typeof parsedReply.data === 'string' ? parsedReply.data : undefined
}

/** The SMS or e-mails that the message service has sent for the society. */
export class HistoryController extends Controller {
  readonly campaignPages = this.addController(new Pages<CampaignEntry, HistorySearch>(this.getSMSEmails, { size: 20 }))
  readonly recipientList = this.addController(
    new LoadedList<CampaignEntry, number>((ref_id) => requestMessages(this.listPath, { get_all: 1, ref_id })),
  )
  readonly rendered = this.addController(new LoadedRecord(this.setBladeMessage, getPreviewHtml))
  search: HistorySearch = {}
  allStatus: Record<string, number | undefined> = {}
  shownEntry?: CampaignEntry

  constructor(readonly channel: Channel) {
    super()
  }

  private get listPath(): string {
    return this.channel === 'sms' ? 'v1/getsmss' : 'v1/getemails'
  }

  async refresh(): Promise<void> {
    await Promise.all([this.searchCampaigns(this.search), this.getAllStatus()])
  }

  /** Without `status`, messages of every status are listed. */
  filterByStatus(status?: string): Promise<void> {
    return this.searchCampaigns({ status, user: this.search.user })
  }

  /** A search by tag or keyword removes the status filter. A search by tag also removes the user filter. */
  searchByText(kind: string, text: string): Promise<void> {
    return this.searchCampaigns(kind === 'service' ? { service: text } : { keyword: text, user: this.search.user })
  }

  /** `keyword` is the text in the search field. It applies even if the person hasn't pressed "Search" yet. */
  filterByUser(user?: number, keyword = ''): Promise<void> {
    return this.searchCampaigns(keyword ? { keyword, user } : { status: this.search.status, user })
  }

  async getEmailSmsData(entry: CampaignEntry): Promise<void> {
    this.shownEntry = entry
    await Promise.all([this.recipientList.load(getCampaignId(entry)), this.channel === 'email' && this.rendered.load()])
  }

  /** Requests the current status of one SMS from its provider. */
  async getStatus(entry: CampaignEntry): Promise<void> {
    const request = DataService.getMSGRequest<ApiReply<{ status?: string }>>(encodedPath`v1/getsmsstatus/${entry.id}`)
    const reply = await this.getAcceptedReply(`status ${entry.id}`, request, {
      isAccepted: (reply) => Boolean(reply?.data?.status),
    })
    if (reply) entry.status = reply.data!.status
  }

  private getAllStatus(): Promise<void> {
    const requestCounts = () => ignoreFailure(requestMessages(`v1/${this.channel}/servicestatus`))
    return this.loadAndShow('counts', requestCounts, (reply) => {
      if (!isSuccess(reply)) return
      const { rows } = parseListReply<{ status: string; count?: number | string }>(reply)
      const getCount = (wantedStatus: string) => Number(rows.find(({ status }) => status === wantedStatus)?.count) || 0
      this.allStatus = Object.fromEntries(['DELIVERED', 'INIT', 'SENT'].map((status) => [status, getCount(status)]))
    })
  }

  private searchCampaigns(search: HistorySearch): Promise<void> {
    this.search = search
    return this.campaignPages.search(search)
  }

  /**
   * The list shows one entry for each campaign. These entries have the `ref_id` 0. A search by user omits `ref_id`,
   * because it must find the entries of the recipients.
   */
  private getSMSEmails({ status, service, keyword, user }: HistorySearch, page_no: number, per_page: number) {
    const query = { per_page, page_no, user_id: user }
    if (keyword) return requestMessages(encodedPath`v1/${this.channel}/keyword/${keyword}`, query)
    return requestMessages(this.listPath, {
      ...query,
      ref_id: user ? undefined : 0,
      status,
      tag_like: service || undefined,
    })
  }

  private setBladeMessage(): Promise<string> {
    return requestMessages('v1/email/preview', { id: getCampaignId(this.shownEntry!) }, 'text')
  }
}
