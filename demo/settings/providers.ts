import type { SetupRecord } from '@/admin/settings/providers/setupService'
import { createCrudHandlers } from '../core/crudHandlers'
import { success, type Routes } from '../core/route'
import { perSite } from '../core/perSite'

const createProviderData = (credentials: object) => JSON.stringify({ credentials })

const TAG_SERVICE = { service: 'Gate Tags', type: 'VEHICLE_TAG', url: 'https://tags.example/api' }

const PROVIDER_CATALOGUE: SetupRecord[] = [
  { ...TAG_SERVICE, enable: 1, data: createProviderData({ client_id: '', secret: '' }) },
  {
    service: 'Text Relay',
    type: 'SMS',
    url: 'https://relay.example/v2',
    enable: '1',
    data: createProviderData({ api_key: null }),
  },
]

const providers = perSite((): (SetupRecord & { id: number })[] => [
  { id: 1, ...TAG_SERVICE, enable: '1', data: createProviderData({ client_id: 'lakeview', secret: 'demo' }) },
])

const providerHandlers = createCrudHandlers(providers, {
  name: 'service',
  getRefusalReason: (row, others) =>
    others.some(({ service }) => service === row.service) && 'This service is set up already.',
})

export const providerRoutes: Routes = {
  'GET main/mastersetup': () => success(PROVIDER_CATALOGUE),
  'GET main/setup': providerHandlers.list(),
  'POST main/setup': (call, site) => (call.body.id ? providerHandlers.update : providerHandlers.add)(call, site),
}
