import { MarketService } from '@/admin/services/MarketService'
import { compareDate, getYMD } from '@/common/format/calendarDays'
import { formatDate, parseServerTime, formatToMinute } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { validateForm } from '@/common/ui/inputs/checks'
import { uuidsOf, type Offer, type Shelf } from '../market'
import { askToBlock, type BlockValue } from './blocking'
import { isInWindow, type DateWindow } from './dateWindow'

/** A review, an abuse report or a contact with the seller. Any other field is shown as it came. */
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

const AUDIENCE = JSON.stringify(['resident', 'tenant'])

const asInput = (date: Date) => formatDate(date, 'YYYY-MM-DD[T]HH:mm')

/** The offer on view: what people said of it, and its publishing and blocking. */
export class ModerationController extends Controller {
  showsingleitem?: Offer
  reviewLimit = REVIEW_STEP
  window: DateWindow = {}

  readonly reviews = this.reactions(({ uuid }) => MarketService.getItemReview(uuid))
  readonly abuseReport = this.reactions((offer) => MarketService.getAbuseReport(offer.uuid, this.whilePublished(offer)))
  readonly contactSeller = this.reactions((offer) =>
    MarketService.getContactSeller(offer.uuid, this.whilePublished(offer)),
  )

  constructor(
    private readonly shelf: () => Shelf,
    private readonly changed: () => void,
  ) {
    super()
  }

  async open(offer: Offer): Promise<void> {
    this.showsingleitem = offer
    await Promise.all([this.abuseReport.load(), this.contactSeller.load(), this.reviews.load()])
  }

  inWindow(reactions: Reaction[]): Reaction[] {
    return reactions.filter(({ created_at }) => isInWindow(getYMD(parseServerTime(created_at)), this.window))
  }

  async setPublishItem(): Promise<void> {
    const [start, stop] = [new Date(), new Date()]
    stop.setDate(stop.getDate() + 1)
    const publishItem = { start_date: asInput(start), stop_date: asInput(stop) }
    const props = { publishItem, onSave: this.publishItemOfCategory }
    if (await openDialog(() => import('./PublishDialog.vue'), props)) this.changed()
  }

  async notifyOfferPopUp(): Promise<void> {
    const { uuid, name } = this.showsingleitem!
    await askQuestion({
      heading: LANG.SEND_NOTIFICATION,
      lines: [name],
      okLabel: LANG.NOTIFY,
      onSave: () => this.sendWrite(`notify ${uuid}`, () => MarketService.notifyItem(uuid)),
    })
  }

  async blockItem(value: BlockValue): Promise<void> {
    const { uuid, name } = this.showsingleitem!
    await askToBlock(name, value, this.shelf().market, async (body) => {
      const reply = await this.sendWrite(`block ${uuid}`, () => MarketService.blockUserItem(uuid, body))
      if (reply) this.changed()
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
    const shelf = this.shelf()
    const { uuid } = this.showsingleitem!
    const param = {
      publish_from: formatToMinute(start_date),
      publish_to: formatToMinute(stop_date),
      send_notify: AUDIENCE,
      is_notify,
    }
    const body = { param, societyUUID: shelf.market.society_uuid }
    const publish = () => MarketService.publishItem(...uuidsOf(shelf), uuid, body)
    return Boolean(await this.sendWrite(`publish ${uuid}`, publish))
  }

  private reactions(request: (offer: Offer) => Promise<unknown>): LoadedRecord<unknown, Reaction[]> {
    return this.addController(new LoadedRecord(() => request(this.showsingleitem!), getRowsIfList<Reaction>))
  }

  private whilePublished({ publish_from, publish_to }: Offer) {
    return { societyUUID: this.shelf().market.society_uuid, from: publish_from, to: publish_to }
  }
}
