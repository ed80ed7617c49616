import { isServiceAddress, withQuery, type Query } from '@/common/http/address'
import { CONTEXT } from './context'
import { row, type Path, type Step } from './maintenanceService'

/** A window cannot carry a header, so the session is in its address: for the services only, and with no referrer. */
function openWithSession(address: string, query: object): void {
  const session = isServiceAddress(address) && { ...CONTEXT.session(), ...CONTEXT['site-id']() }
  window.open(withQuery(address, { ...query, ...session } as Query), '_blank', 'noopener,noreferrer')
}

/** A table's row for a download or a report, which opens in a new window. */
export const newWindow = <Given = void>(path: Path<Given>, ...steps: Step<Given>[]) => row(path, steps, openWithSession)

/** The same for an address that is in no table. */
export const openNewTab = (address: string) => openWithSession(address, CONTEXT.site_id())
