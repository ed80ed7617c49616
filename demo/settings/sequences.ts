import type { Sequence } from '@/admin/settings/sequences/SequencesController'
import { collection } from '../core/collection'
import type { Routes } from '../core/route'
import { share } from '../core/share'

function sequencesAt(base: string, prefixes: Record<string, string | null>): Routes {
  const sequences = share((): Sequence[] =>
    Object.entries(prefixes).map(([type, prefix], n) => ({ id: n + 1, type, prefix, initial: '1', size: '6' })),
  )
  const register = collection(sequences, { name: 'sequence' })
  return {
    [`GET ${base}/getsequenceconfuration`]: register.list(),
    [`POST ${base}/updatesequenceconfiguration`]: register.change,
  }
}

export const sequenceRoutes: Routes = {
  ...sequencesAt('main', { BILL: 'LKV/', PROVISIONAL: null }),
  ...sequencesAt('payment/v1/society/:society', { PAYMENT: 'RCT/', CREDIT: 'CN/', DEBIT: 'DN/' }),
}
