import type { ShortLink } from '@/admin/services/LinkService'
import { createCrudHandlers } from '../core/crudHandlers'
import type { Routes } from '../core/route'
import { perSite } from '../core/perSite'

const createShortUrl = (serial: number) => `https://go.demo.example/${(serial * 7_654_321).toString(36)}`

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
    short_url: createShortUrl(1),
  },
])

const linkHandlers = createCrudHandlers(shortLinks, {
  name: 'link',
  filters: { service: 'service' },
  getComputedFields: ({ id, short_url, regenerate }) => ({
    short_url: regenerate ? createShortUrl(Date.now() % 100_000) : (short_url ?? createShortUrl(id)),
    regenerate: undefined,
  }),
})

export const linkRoutes: Routes = {
  'GET visitor/url/society/:society/link': linkHandlers.list(),
  'POST visitor/url/society/:society/link': linkHandlers.add,
  'PUT visitor/url/society/:society/link': linkHandlers.update,
  'DELETE visitor/url/society/:society/link': linkHandlers.remove,
}
