import type { ShortLink } from '@/admin/services/LinkService'
import { createCrudHandlers } from '../core/collection'
import type { Routes } from '../core/route'
import { perSite } from '../core/share'

const addressOf = (serial: number) => `https://go.demo.example/${(serial * 7_654_321).toString(36)}`

const shortLinks = perSite((): (ShortLink & { short_url: string })[] => [
  {
    id: 1,
    service: 'VMS-SELF-VISIT',
    type: 'REDIR',
    expire_at: null,
    redir_url: '/outside/self-visit',
    data: [],
    active: 1,
    valid_time: 20,
    short_url: addressOf(1),
  },
])

const links = createCrudHandlers(shortLinks, {
  name: 'link',
  filters: { service: 'service' },
  getComputedFields: ({ id, short_url, regenerate }) => ({
    short_url: regenerate ? addressOf(Date.now() % 100_000) : (short_url ?? addressOf(id)),
    regenerate: undefined,
  }),
})

export const linkRoutes: Routes = {
  'GET visitor/url/society/:society/link': links.list(),
  'POST visitor/url/society/:society/link': links.add,
  'PUT visitor/url/society/:society/link': links.update,
  'DELETE visitor/url/society/:society/link': links.remove,
}
