import type { Referral } from '@/admin/account/referrals/referral'
import { createCrudHandlers } from '../core/crudHandlers'
import type { Routes } from '../core/route'
import { DAY, timestamp } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'

const referrals = lakeviewOnly((): Referral[] =>
  [
    {
      user_id: 1,
      name: 'Kiran Shetty',
      status: 'Signed up',
      data: { society_name: 'Orchid Heights', city: 'Pune', units: '180' },
    },
    { user_id: 4, name: 'Maya Pillai', status: 'Contacted', data: { society_name: 'Sea Breeze', city: 'Kochi' } },
    { user_id: 999, name: 'Tenzin Dorje', status: null, data: null },
  ].map((referral, n) => ({
    id: n + 1,
    phone_no: `982000001${n}`,
    created_at: timestamp((n - 3) * 20 * DAY),
    ...referral,
  })),
)

const referralHandlers = createCrudHandlers(referrals, {
  name: 'referral',
  jsonFields: ['data'],
  getRefusalReason: (row, others) =>
    others.some(({ phone_no }) => phone_no === row.phone_no) && 'This number has been referred before.',
  getComputedFields: (_, { user }) => ({ user_id: user.id, status: 'New', created_at: timestamp() }),
})

export const referralRoutes: Routes = {
  'GET main/society/:society/referral': referralHandlers.list(),
  'POST main/society/:society/my/referral': referralHandlers.add,
}
