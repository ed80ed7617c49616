import type { Query } from '@/common/http/address'
import { openWithSession } from '@/common/http/openWithSession'
import { CONTEXT_FIELDS } from './context'
import { defineCall, type Path, type Step } from './createService'

const openWithSiteSession = (address: string, query: object) =>
  openWithSession(address, query as Query, { ...CONTEXT_FIELDS.session(), ...CONTEXT_FIELDS['site-id']() })

/** Defines a request for a download or a report, which opens in a new window. */
export const createWindowCall = <Input = void>(path: Path<Input>, ...steps: Step<Input>[]) =>
  defineCall(path, steps, openWithSiteSession)

/** Opens a complete address in a new window, and adds the id of the current site to the query. */
export const openNewTab = (address: string) => openWithSiteSession(address, CONTEXT_FIELDS.site_id())
