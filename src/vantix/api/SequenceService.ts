import { encodedPath } from '@/common/http/address'
import type { SiteId } from '@/common/session/sessionRecord'
import type { Draft } from '@/vantix/records/node'
import { get, createMaintenanceService, post, put } from './createService'

/** Defines how a site numbers its documents of one type. */
export interface Sequence {
  site_id: SiteId
  type: string
  /** The letters before the number. */
  initial: string
  /** The number of the latest document. */
  sequence?: number
  size?: number
}

export const SequenceService = createMaintenanceService({
  getSequence: get<Sequence[]>('site/{site}/sequenceconfiguration'),
  createSequence: put<Sequence, Sequence>(({ site_id }) => encodedPath`site/${site_id}/createsequence`),
  updateSequence: post<Sequence, Draft<Sequence, 'site_id' | 'type'>>(
    ({ site_id }) => encodedPath`site/${site_id}/sequenceconfiguration`,
  ),
  generateSequence: post<unknown, { type: string }>('site/{site}/generatesequence'),
})
