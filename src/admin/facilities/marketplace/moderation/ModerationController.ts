import { MarketService } from '@/admin/services/MarketService'
import { compareDate, getYMD } from '@/common/format/calendarDays'
import { formatDate, parseServerTime, formatToMinute } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import { getPathUuids, type Offer, type MarketCategory } from '../market'
import { openBlockDialog, type BlockValue } from './blocking'
import { isUndatedOrInRange, type DateRange } from './dateRange'

/** A review, an abuse report or a contact with the seller. It may have other fields, which are shown unchanged. */
export interface Reaction {
  user_id?: number | string
  created_at?: string
  rating?: number | string
}

export interface PublishForm {
  start_date?: string
  stop_date?: string
  is_notify?: boolean
}

export const REVIEW_STEP = 5

const NOTIFIED_ROLES = JSON.stringify(['resident', 'tenant'])

const toInputValue = (date: Date) => formatDate(date, 'YYYY-MM-DD[T]HH:mm')

/** Publishes or blocks the opened offer, notifies people of it, and loads its reviews, abuse reports and contacts. */
export class ModerationController extends Controller {
  showsingleitem?: Offer
  reviewLimit = REVIEW_STEP
  dateRange: DateRange = {}

  readonly reviews = this.addReactionsRecord(({ uuid }) => MarketService.getItemReview(uuid))
  readonly abuseReport = this.addReactionsRecord((offer) =>
    MarketService.getAbuseReport(offer.uuid, this.createPublicationQuery(offer)),
  )
  readonly contactSeller = this.addReactionsRecord((offer) =>
    MarketService.getContactSeller(offer.uuid, this.createPublicationQuery(offer)),
  )

  constructor(
    private readonly getMarketCategory: () => MarketCategory,
    private readonly onChanged: () => void,
  ) {
    super()
  }

  async showOfferWithReactions(offer: Offer): Promise<void> {
    this.showsingleitem = offer
    await Promise.all([this.abuseReport.load(), this.contactSeller.load(), this.reviews.load()])
  }

  filterByDate(reactions: Reaction[]): Reaction[] {
    return reactions.filter(({ created_at }) => isUndatedOrInRange(getYMD(parseServerTime(created_at)), this.dateRange))
  }

  async setPublishItem(): Promise<void> {
    const [start, stop] = [new Date(), new Date()]
    stop.setDate(stop.getDate() + 1)
    const publishItem = { start_date: toInputValue(start), stop_date: toInputValue(stop) }
    const props = { publishItem, onSave: this.publishItemOfCategory }
    if (await openDialog(() => import('./PublishDialog.vue'), props)) this.onChanged()
  }

  async notifyOfferPopUp(): Promise<void> {
    const { uuid, name } = this.showsingleitem!
    await openPrompt({
      heading: LANG.SEND_NOTIFICATION,
      lines: [name],
      okLabel: LANG.NOTIFY,
      onSave: () => this.sendWrite(`notify ${uuid}`, () => MarketService.notifyItem(uuid)),
    })
  }

  async blockItem(value: BlockValue): Promise<void> {
    const { uuid, name } = this.showsingleitem!
    await openBlockDialog(name, value, this.getMarketCategory().market, async (body) => {
      const reply = await this.sendWrite(`block ${uuid}`, () => MarketService.blockUserItem(uuid, body))
      if (reply) this.onChanged()
      return reply
    })
  }

  private async publishItemOfCategory({ start_date, stop_date, is_notify }: PublishForm): Promise<boolean> {
    const checks = [
      [!stop_date, LANG.OFFER_END_NEEDED, 'stop_date'],
      [!start_date, LANG.OFFER_START_NEEDED, 'start_date'],
      [compareDate(start_date, stop_date) > 0, LANG.OFFER_ENDS_BEFORE_START, 'stop_date'],
    ] as const
    if (!validateForm(checks, 'last')) return false
    const marketCategory = this.getMarketCategory()
    const { uuid } = this.showsingleitem!
    const param = {
      publish_from: formatToMinute(start_date),
      publish_to: formatToMinute(stop_date),
      send_notify: NOTIFIED_ROLES,
      is_notify,
    }
    const body = { param, societyUUID: marketCategory.market.society_uuid }
    const publish = () => MarketService.publishItem(...getPathUuids(marketCategory), uuid, body)
    return Boolean(await this.sendWrite(`publish ${uuid}`, publish))
  }

  private addReactionsRecord(request: (offer: Offer) => Promise<unknown>): LoadedRecord<unknown, Reaction[]> {
    return this.addController(new LoadedRecord(() => request(this.showsingleitem!), getRowsIfList<Reaction>))
  }

  private createPublicationQuery({ publish_from, publish_to }: Offer) {
    return { societyUUID: this.getMarketCategory().market.society_uuid, from: publish_from, to: publish_to }
  }
}
