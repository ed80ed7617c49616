import type { Sequence } from '@/admin/settings/sequences/SequencesController'
import { codeOf } from '../accounts/people'
import { createCrudHandlers } from '../core/collection'
import type { Routes, Site } from '../core/route'
import { perSite } from '../core/share'

function sequencesAt(base: string, prefixesOf: (site: Site) => Record<string, string | null>): Routes {
  const sequences = perSite((site): Sequence[] =>
    Object.entries(prefixesOf(site)).map(([type, prefix], n) => ({ id: n + 1, type, prefix, initial: '1', size: '6' })),
  )
  const register = createCrudHandlers(sequences, { name: 'sequence' })
  return {
    [`GET ${base}/getsequenceconfuration`]: register.list(),
    [`POST ${base}/updatesequenceconfiguration`]: register.update,
  }
}

export const sequenceRoutes: Routes = {
  ...sequencesAt('main', ({ societyId }) => ({ BILL: `${codeOf(societyId)}/`, PROVISIONAL: null })),
  ...sequencesAt('payment/v1/society/:society', () => ({ PAYMENT: 'RCT/', CREDIT: 'CN/', DEBIT: 'DN/' })),
}
