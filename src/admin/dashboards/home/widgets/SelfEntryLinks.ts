import { markRaw } from 'vue'
import { LinkService, type ShortLink } from '@/admin/services/LinkService'
import { today } from '@/common/format/dates'
import { current } from '@/common/http/current'
import { Refused, rowsOrThrow, type ApiReply } from '@/common/http/reply'
import { unexpected } from '@/common/http/unexpected'
import { LANG } from '@/common/language/texts'
import { copy } from '@/common/screen/copy'
import { laidOver } from '@/common/screen/laidOver'
import { settings } from '@/common/settings'
import { ask, type Answers, type Fields } from '@/common/ui/dialogs/ask'
import { Widgets } from './Widgets'

const SERVICE = 'VMS-SELF-VISIT'
const USUAL_MINUTES = 20
const TOLD = { place: 'snackbar' } as const

const ofExpiry = { needed: true, shown: ({ is_expire }: Record<string, unknown>) => is_expire }

const linkFields = () =>
  ({
    is_expire: { type: 'checkbox', label: LANG.LINK_EXPIRES, hint: LANG.LINK_DATE_HINT },
    expire_date: { type: 'date', label: LANG.LINK_EXPIRE_DATE, hint: LANG.LINK_DATE_HINT, value: today(), ...ofExpiry },
    expire_time: { type: 'time', label: LANG.LINK_EXPIRE_TIME, hint: LANG.LINK_TIME_HINT, value: '00:00', ...ofExpiry },
    valid_time: {
      type: 'number',
      label: LANG.LINK_VALID_MINUTES,
      hint: LANG.LINK_TOKEN_HINT,
      value: USUAL_MINUTES,
      wide: true,
    },
  }) as const satisfies Fields

const expiryOf = ({
  is_expire,
  expire_date,
  expire_time,
}: Omit<Answers<ReturnType<typeof linkFields>>, 'valid_time'>) =>
  is_expire ? `${expire_date} ${expire_time}:00` : null

/** Whatever a write came to, the list then shows what the service holds. Answers whether it was accepted. */
async function reloading(links: SelfEntryLinks, write: Promise<ApiReply | undefined>): Promise<boolean> {
  const reply = await write
  links.getLinks().catch(unexpected)
  return Boolean(reply)
}

/**
 * Makes the request that changes a listed link. Where it leads is not the markup's to change: visitors would follow the
 * printed code to any page.
 */
function changeOf(listed: Map<string, ShortLink>, { id }: ShortLink) {
  const stored = listed.get(String(id))
  if (!stored) throw new Refused(LANG.NOT_SAVED)
  return ({ expire_at, valid_time, active, regenerate }: ShortLink) =>
    async () => {
      const link = await current(stored, LinkService.getAllLink(SERVICE))
      return LinkService.updateLink(laidOver(link, stored, { ...stored, expire_at, valid_time, active, regenerate }))
    }
}

/** The short links, and so the QR codes, by which visitors register themselves. */
export class SelfEntryLinks extends Widgets {
  _dash_links: ShortLink[] | object = {}
  /** The links by id, as the service holds them. In a Map, which markup cannot change as it can `_dash_links`. */
  private readonly storedLinks = markRaw(new Map<string, ShortLink>())

  override start(): void {
    this.unasked(this.getLinks())
  }

  async getLinks(): Promise<void> {
    this._dash_links = {}
    const reply = await this.fetch('_dash_links', LinkService.getAllLink(SERVICE))
    if (!reply) return
    const links = rowsOrThrow<ShortLink>(reply.data ?? [])
    this._dash_links = copy(links)
    this.storedLinks.clear()
    for (const link of links) this.storedLinks.set(String(link.id), link)
  }

  createLinkPop(): void {
    void ask({
      heading: LANG.CREATE_SELF_ENTRY_LINK,
      lines: [LANG.FILL_FIELDS_FOR_LINK],
      fields: linkFields(),
      save: (form) => this.createLink(expiryOf(form), form.valid_time),
    })
  }

  createLink(expiry?: string | null, valid_time = USUAL_MINUTES): Promise<boolean> {
    const kind = { service: SERVICE, type: 'REDIR', redir_url: settings.VMS_SELF_VISIT_URL, data: [], active: 1 }
    const create = () => LinkService.createLink({ ...kind, expire_at: expiry, valid_time })
    return reloading(this, this.send('createLink', create, TOLD))
  }

  /** The fields start with their defaults, not with what the link holds. */
  async updateLinkPop(link: ShortLink): Promise<void> {
    const change = changeOf(this.storedLinks, link)
    void ask({
      heading: LANG.REGENERATE_SELF_ENTRY_LINK,
      lines: [LANG.FILL_FIELDS_FOR_LINK],
      fields: {
        ...linkFields(),
        regenerate: { type: 'checkbox', label: LANG.REGENERATE_ASKED, hint: LANG.REGENERATE_THE_LINK, value: true },
      },
      save: ({ regenerate, valid_time = USUAL_MINUTES, ...form }) => {
        const update = change({ ...link, expire_at: expiryOf(form), valid_time, regenerate })
        return reloading(this, this.send(`updateLink ${link.id}`, update, TOLD))
      },
    })
  }

  async updateLink(link: ShortLink): Promise<void> {
    const update = changeOf(this.storedLinks, link)(link)
    void ask({
      ...{ heading: LANG.UPDATE, lines: [LANG.SURE_TO_UPDATE_LINK], ok: LANG.UPDATE },
      save: () => reloading(this, this.send(`updateLink ${link.id}`, update, TOLD)),
    })
  }

  deleteLink(id: number): void {
    const remove = () => LinkService.deleteLink(id)
    void ask({
      ...{ heading: LANG.DELETE, lines: [LANG.SURE_TO_DELETE_LINK], ok: LANG.DELETE, danger: true },
      save: () => reloading(this, this.send(`deleteLink ${id}`, remove, TOLD)),
    })
  }
}
