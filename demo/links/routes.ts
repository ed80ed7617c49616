import type { ShortLink } from '@/admin/services/LinkService'
import { collection } from '../core/collection'
import type { Routes } from '../core/route'
import { share } from '../core/share'

export const shortLinks = share((): ShortLink[] => [
  {
    id: 1,
    service: 'VMS-SELF-VISIT',
    type: 'REDIR',
    expire_at: null,
    redir_url: '/outside/self-visit',
    data: [],
    active: 1,
    valid_time: 20,
  },
])

const links = collection(shortLinks, { name: 'link', filters: { service: 'service' } })

export const linkRoutes: Routes = {
  'GET visitor/url/society/:society/link': links.list(),
  'POST visitor/url/society/:society/link': links.add,
  'PUT visitor/url/society/:society/link': links.change,
  'DELETE visitor/url/society/:society/link': links.remove,
}
