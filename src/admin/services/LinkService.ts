import { DataService } from '@/common/http/DataService'
import { HttpApiService } from '@/common/http/HttpApiService'
import type { ApiReply } from '@/common/http/reply'
import { settings } from '@/common/settings'

export interface ShortLink {
  id: number
  /** The link's purpose, such as "VMS-SELF-VISIT". */
  service: string
  /** "REDIR" opens `redir_url`. */
  type: string
  /** "YYYY-MM-DD HH:mm:ss"; null for a link that does not expire. */
  expire_at: string | null
  redir_url: string
  data: unknown[]
  active: number
  /** After the link was opened, its token is valid for this number of minutes. */
  valid_time: number
  /** If true, the update replaces the URL of the link by a new one. */
  regenerate?: boolean | number
}

const getLinkUrl = () => settings.LINK_SRV_URL + DataService.addSociety('link')

export const LinkService = {
  getAllLink: (service: string) => DataService.getMethod<ApiReply<ShortLink[]>>(getLinkUrl(), { service }),
  createLink: (link: Omit<ShortLink, 'id' | 'expire_at'> & { expire_at?: string | null }) =>
    DataService.postMethod(`${getLinkUrl()}?id=`, { ...link, expire_at: link.expire_at || null }),
  updateLink: (link: ShortLink) => DataService.putMethod(getLinkUrl(), link),
  deleteLink: (id: number) => HttpApiService.deleteRequest(getLinkUrl(), { id }),
}
