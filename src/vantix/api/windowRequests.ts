import type { Query } from '@/common/http/address'
import { openWithSession } from '@/common/http/openWithSession'
import { SITE_AND_USER_FIELDS } from './context'
import { defineRequest, type Path, type Step } from './createService'

const openWithSiteSession = (address: string, query: object) =>
  openWithSession(address, query as Query, { ...SITE_AND_USER_FIELDS.session(), ...SITE_AND_USER_FIELDS['site-id']() })

/** Defines a request for a download or a report, which opens in a new window. */
export const defineNewWindowRequest = <Input = void>(path: Path<Input>, ...steps: Step<Input>[]) =>
  defineRequest(path, steps, openWithSiteSession)

export const openNewTab = (address: string) => openWithSiteSession(address, SITE_AND_USER_FIELDS.site_id())
