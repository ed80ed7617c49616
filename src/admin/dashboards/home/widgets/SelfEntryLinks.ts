import { markRaw } from 'vue'
import { LinkService, type ShortLink } from '@/admin/services/LinkService'
import { today } from '@/common/format/dates'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { UserFacingError, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { reportError } from '@/common/http/reportError'
import { LANG } from '@/common/language/texts'
import { deepCopy } from '@/common/screen/deepCopy'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { settings } from '@/common/settings'
import { openPrompt, type Answers, type Fields } from '@/common/ui/dialogs/ask'
import { Widgets } from './Widgets'

const SELF_ENTRY_SERVICE = 'VMS-SELF-VISIT'
const DEFAULT_VALID_MINUTES = 20
const IN_SNACKBAR = { place: 'snackbar' } as const

const expiryFieldOptions = { required: true, isVisible: ({ is_expire }: Record<string, unknown>) => is_expire }

const createLinkFields = () =>
  ({
    is_expire: { type: 'checkbox', label: LANG.LINK_EXPIRES, hint: LANG.LINK_DATE_HINT },
    expire_date: {
      type: 'date',
      label: LANG.LINK_EXPIRE_DATE,
      hint: LANG.LINK_DATE_HINT,
      initialValue: today(),
      ...expiryFieldOptions,
    },
    expire_time: {
      type: 'time',
      label: LANG.LINK_EXPIRE_TIME,
      hint: LANG.LINK_TIME_HINT,
      initialValue: '00:00',
      ...expiryFieldOptions,
    },
    valid_time: {
      type: 'number',
      label: LANG.LINK_VALID_MINUTES,
      hint: LANG.LINK_TOKEN_HINT,
      initialValue: DEFAULT_VALID_MINUTES,
      wide: true,
    },
  }) as const satisfies Fields

const getExpiry = ({
  is_expire,
  expire_date,
  expire_time,
}: Omit<Answers<ReturnType<typeof createLinkFields>>, 'valid_time'>) =>
  is_expire ? `${expire_date} ${expire_time}:00` : null

/** Reloads the list after a write, even if the write failed. Returns whether the write was accepted. */
async function reloadLinksAfter(links: SelfEntryLinks, write: Promise<ApiReply | undefined>): Promise<boolean> {
  const reply = await write
  links.getLinks().catch(reportError)
  return Boolean(reply)
}

/**
 * Creates requests that change a link's settings, such as its expiry, but never its target address. The changes come
 * from the HTML of a dashboard component, which could otherwise send visitors who scan the QR code to any page.
 */
function createLinkUpdater(storedLinks: Map<string, ShortLink>, { id }: ShortLink) {
  const storedLink = storedLinks.get(String(id))
  if (!storedLink) throw new UserFacingError(LANG.NOT_SAVED)
  return ({ expire_at, valid_time, active, regenerate }: ShortLink) =>
    async () => {
      const link = await findCurrentVersion(storedLink, LinkService.getAllLink(SELF_ENTRY_SERVICE))
      return LinkService.updateLink(
        mergeChanges(link, storedLink, { ...storedLink, expire_at, valid_time, active, regenerate }),
      )
    }
}

/** The short links with which visitors register themselves. They are also shown as QR codes. */
export class SelfEntryLinks extends Widgets {
  _dash_links: ShortLink[] | object = {}
  /**
   * The links as the service sent them, by id. The stored HTML of a dashboard can change `_dash_links`, but not this
   * copy.
   */
  private readonly storedLinks = markRaw(new Map<string, ShortLink>())

  override start(): void {
    this.loadInBackground(this.getLinks())
  }

  async getLinks(): Promise<void> {
    this._dash_links = {}
    const reply = await this.getReplyOrThrow('_dash_links', LinkService.getAllLink(SELF_ENTRY_SERVICE))
    if (!reply) return
    const links = getRowsOrThrow<ShortLink>(reply.data ?? [])
    this._dash_links = deepCopy(links)
    this.storedLinks.clear()
    for (const link of links) this.storedLinks.set(String(link.id), link)
  }

  createLinkPop(): void {
    void openPrompt({
      heading: LANG.CREATE_SELF_ENTRY_LINK,
      lines: [LANG.FILL_FIELDS_FOR_LINK],
      fields: createLinkFields(),
      onSave: (form) => this.createLink(getExpiry(form), form.valid_time),
    })
  }

  createLink(expiry?: string | null, valid_time = DEFAULT_VALID_MINUTES): Promise<boolean> {
    const fixedFields = {
      service: SELF_ENTRY_SERVICE,
      type: 'REDIR',
      redir_url: settings.VMS_SELF_VISIT_URL,
      data: [],
      active: 1,
    }
    const requestCreation = () => LinkService.createLink({ ...fixedFields, expire_at: expiry, valid_time })
    return reloadLinksAfter(this, this.sendWrite('createLink', requestCreation, IN_SNACKBAR))
  }

  /** The fields start with default values, so the link loses its old expiry unless the person enters it again. */
  async updateLinkPop(link: ShortLink): Promise<void> {
    const createUpdate = createLinkUpdater(this.storedLinks, link)
    void openPrompt({
      heading: LANG.REGENERATE_SELF_ENTRY_LINK,
      lines: [LANG.FILL_FIELDS_FOR_LINK],
      fields: {
        ...createLinkFields(),
        regenerate: {
          type: 'checkbox',
          label: LANG.REGENERATE_ASKED,
          hint: LANG.REGENERATE_THE_LINK,
          initialValue: true,
        },
      },
      onSave: ({ regenerate, valid_time = DEFAULT_VALID_MINUTES, ...form }) => {
        const update = createUpdate({ ...link, expire_at: getExpiry(form), valid_time, regenerate })
        return reloadLinksAfter(this, this.sendWrite(`updateLink ${link.id}`, update, IN_SNACKBAR))
      },
    })
  }

  async updateLink(link: ShortLink): Promise<void> {
    const update = createLinkUpdater(this.storedLinks, link)(link)
    void openPrompt({
      ...{ heading: LANG.UPDATE, lines: [LANG.SURE_TO_UPDATE_LINK], okLabel: LANG.UPDATE },
      onSave: () => reloadLinksAfter(this, this.sendWrite(`updateLink ${link.id}`, update, IN_SNACKBAR)),
    })
  }

  deleteLink(id: number): void {
    const requestDeletion = () => LinkService.deleteLink(id)
    void openPrompt({
      ...{ heading: LANG.DELETE, lines: [LANG.SURE_TO_DELETE_LINK], okLabel: LANG.DELETE, isDangerous: true },
      onSave: () => reloadLinksAfter(this, this.sendWrite(`deleteLink ${id}`, requestDeletion, IN_SNACKBAR)),
    })
  }
}
