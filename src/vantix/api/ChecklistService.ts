import type { SiteUuid } from '@/common/session/sessionRecord'
import type { ByUuid, Change, Draft, PPMNode } from '@/vantix/records/node'
import { CONTEXT_FIELDS } from './context'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'

export type Checklist = PPMNode

type SiteQuery = { site_id?: SiteUuid } | void

const fillMissingSite = (query: SiteQuery) => ({ site_id: query?.site_id ?? CONTEXT_FIELDS.uuid_as_site_id().site_id })

// prettier-ignore
export const ChecklistService = createMaintenanceService({
  getChecklists: get<Checklist[], SiteQuery>('v3/checklist', fillMissingSite),
  addChecklist: post<Checklist, Draft<Checklist, 'Name'>>('v3/checklist', 'created_by', 'updated_by', 'uuid_as_site_id'),
  updateChecklist: put<Checklist, Change<Checklist>>('v3/checklist', 'updated_by', 'uuid_as_site_id'),
  deleteChecklist: deleteCall<unknown, ByUuid>('v3/checklist'),
})
