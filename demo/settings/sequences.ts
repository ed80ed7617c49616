import type { Sequence } from '@/admin/settings/sequences/SequencesController'
import { getSocietyCode } from '../accounts/people'
import { createCrudHandlers } from '../core/crudHandlers'
import type { Routes, Site } from '../core/route'
import { perSite } from '../core/perSite'

function createSequenceRoutes(basePath: string, getPrefixes: (site: Site) => Record<string, string | null>): Routes {
  const sequences = perSite((site): Sequence[] =>
    Object.entries(getPrefixes(site)).map(([type, prefix], n) => ({
      id: n + 1,
      type,
      prefix,
      initial: '1',
      size: '6',
    })),
  )
  const sequenceHandlers = createCrudHandlers(sequences, { name: 'sequence' })
  return {
    [`GET ${basePath}/getsequenceconfuration`]: sequenceHandlers.list(),
    [`POST ${basePath}/updatesequenceconfiguration`]: sequenceHandlers.update,
  }
}

export const sequenceRoutes: Routes = {
  ...createSequenceRoutes('main', ({ societyId }) => ({ BILL: `${getSocietyCode(societyId)}/`, PROVISIONAL: null })),
  ...createSequenceRoutes('payment/v1/society/:society', () => ({ PAYMENT: 'RCT/', CREDIT: 'CN/', DEBIT: 'DN/' })),
}
