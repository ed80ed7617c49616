import type { SetupRecord } from '@/admin/settings/providers/setupService'
import { createCrudHandlers } from '../core/collection'
import { success, type Routes } from '../core/route'
import { perSite } from '../core/share'

const withCredentials = (credentials: object) => JSON.stringify({ credentials })

const TAGS = { service: 'Gate Tags', type: 'VEHICLE_TAG', url: 'https://tags.example/api' }

const CATALOGUE: SetupRecord[] = [
  { ...TAGS, enable: 1, data: withCredentials({ client_id: '', secret: '' }) },
  {
    service: 'Text Relay',
    type: 'SMS',
    url: 'https://relay.example/v2',
    enable: '1',
    data: withCredentials({ api_key: null }),
  },
]

const providers = perSite((): (SetupRecord & { id: number })[] => [
  { id: 1, ...TAGS, enable: '1', data: withCredentials({ client_id: 'lakeview', secret: 'demo' }) },
])

const register = createCrudHandlers(providers, {
  name: 'service',
  getRefusalReason: (row, others) => others.some(({ service }) => service === row.service) && 'This service is set up already.',
})

export const providerRoutes: Routes = {
  'GET main/mastersetup': () => success(CATALOGUE),
  'GET main/setup': register.list(),
  'POST main/setup': (call, site) => (call.body.id ? register.update : register.add)(call, site),
}
