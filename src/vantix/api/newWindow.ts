import type { Query } from '@/common/http/address'
import { openWithSession } from '@/common/http/openWithSession'
import { CONTEXT } from './context'
import { row, type Path, type Step } from './maintenanceService'

const openOnSite = (address: string, query: object) =>
  openWithSession(address, query as Query, { ...CONTEXT.session(), ...CONTEXT['site-id']() })

/** A table's row for a download or a report, which opens in a new window. */
export const createWindowCall = <Given = void>(path: Path<Given>, ...steps: Step<Given>[]) =>
  row(path, steps, openOnSite)

/** The same for an address that is in no table. */
export const openNewTab = (address: string) => openOnSite(address, CONTEXT.site_id())
