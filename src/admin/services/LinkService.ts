import { DataService } from '@/common/http/DataService'
import { HttpApiService } from '@/common/http/HttpApiService'
import type { ApiReply } from '@/common/http/reply'
import { settings } from '@/common/settings'

export interface ShortLink {
  id: number
  /** What it is for, such as "VMS-SELF-VISIT". */
  service: string
  /** "REDIR" leads on to `redir_url`. */
  type: string
  /** "YYYY-MM-DD HH:mm:ss"; null for a link that does not expire. */
  expire_at: string | null
  redir_url: string
  data: unknown[]
  active: number
  /** For how many minutes the token of an opened link holds. */
  valid_time: number
  /** In an update: a new link is wanted. */
  regenerate?: boolean | number
}

const address = () => settings.LINK_SRV_URL + DataService.addSociety('link')

export const LinkService = {
  getAllLink: (service: string) => DataService.getMethod<ApiReply<ShortLink[]>>(address(), { service }),
  createLink: (link: Omit<ShortLink, 'id' | 'expire_at'> & { expire_at?: string | null }) =>
    DataService.postMethod(`${address()}?id=`, { ...link, expire_at: link.expire_at || null }),
  updateLink: (link: ShortLink) => DataService.putMethod(address(), link),
  deleteLink: (id: number) => HttpApiService.deleteRequest(address(), { id }),
}
