import type { Merchant } from '@/admin/payments/merchants/merchant'
import { MAINTENANCE_PLAN } from '../books/plans'
import { createCrudHandlers } from '../core/crudHandlers'
import type { Routes } from '../core/route'
import { perSite } from '../core/perSite'

const createMerchantData = (payment_data: object, credentials: object) => JSON.stringify({ payment_data, credentials })

const MASTER_MERCHANTS: Merchant[] = [
  {
    id: 1,
    name: 'Harbour Pay',
    info: 'Cards, UPI and net banking',
    data: createMerchantData({ currency: 'INR' }, { key_id: '', key_secret: '' }),
  },
  {
    id: 2,
    name: 'Lakeside Bank Collect',
    info: null,
    data: createMerchantData({ currency: 'INR', sub_merchant: '' }, { access_code: '' }),
  },
]

const getMerchants = perSite(() => [
  {
    ...MASTER_MERCHANTS[0]!,
    id: 11,
    enable: '1',
    remarks: 'Settles into the current account',
    data: createMerchantData({ currency: 'INR' }, { key_id: 'demo-key', key_secret: 'demo-secret' }),
    other_detail: JSON.stringify({ allowed_plans: { [MAINTENANCE_PLAN]: '1' } }),
  },
])

const merchantHandlers = createCrudHandlers(getMerchants, { name: 'merchant' })

export const merchantRoutes: Routes = {
  'GET payment/v1/society/:society/merchants': (_, site) => ({ status: 'success', message: getMerchants(site) }),
  'GET payment/v1/society/:society/mastermerchants': () => ({ status: 'success', message: MASTER_MERCHANTS }),
  'POST payment/v1/society/:society/merchant': (call, site) =>
    (call.body.id ? merchantHandlers.update : merchantHandlers.add)(call, site),
}
