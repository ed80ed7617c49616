// Every address, read from the apps' own tables. Another app is one more entry of APPS.
import { NAMES_FOR_RESIDENTS, UNLISTED_SCREENS as ADMIN_UNLISTED } from '@/admin/unlisted'
import { VIEWS } from '@/admin/views'
import { SCREENS as PURCHASE } from '@/purchase/routes'
import { SCREENS as STOCK } from '@/stock/routes'
import { SCREENS } from '@/vantix/routes'
import { UNLISTED_SCREENS as MAINTENANCE_UNLISTED } from '@/vantix/unlisted'
import type { Visitor } from './browser'

/** What the demo site has for the routes that need a value. Optional values are left out. */
const SAMPLES: Record<string, string[]> = {
  '/report/payment/:type': ['/report/payment/tds', '/report/payment/all'],
  'ast/:sequence': ['ast/AST-1001'],
  'wo/:sequence': ['wo/WO-1001'],
}

function addressesOf(routes: string[], unlisted: object): string[] {
  return routes.flatMap((route) => {
    if (route.endsWith('unlisted/:name')) return Object.keys(unlisted).map((name) => route.replace(':name', name))
    const plain = route.replace(/\/:\w+\?/g, '')
    if (plain.includes(':') && !SAMPLES[route]) throw new Error(`Give ${route} a sample in e2e/addresses.ts.`)
    return SAMPLES[route] ?? [plain]
  })
}

const withView = (screens: Record<string, object>) => Object.keys(screens).filter((route) => 'view' in screens[route]!)

const administration = addressesOf(Object.keys(VIEWS), ADMIN_UNLISTED)

const isResidents = (address: string) =>
  address.startsWith('/resident/') || NAMES_FOR_RESIDENTS.includes(address.replace('/unlisted/', ''))

/** Only a partner registers a society. */
const isPartners = (address: string) => address === '/register-society'

export const APPS: { base: string; as: Visitor['as']; addresses: string[] }[] = [
  {
    base: '/admin/#',
    as: 'admin',
    addresses: administration.filter((address) => !isResidents(address) && !isPartners(address)),
  },
  { base: '/admin/#', as: 'partner', addresses: administration.filter(isPartners) },
  { base: '/admin/#', as: 'resident', addresses: administration.filter(isResidents) },
  { base: '/vantix/#!/site/12/', as: 'admin', addresses: addressesOf(withView(SCREENS), MAINTENANCE_UNLISTED) },
  { base: '/stock/#!/', as: 'admin', addresses: addressesOf(withView(STOCK), {}) },
  { base: '/purchase/#!/', as: 'admin', addresses: addressesOf(withView(PURCHASE), {}) },
]
