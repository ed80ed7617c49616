import type { SiteUuid } from '@/common/session/sessionRecord'
import type { WithUuid, Change, Draft, PPMNode } from '@/vantix/records/node'
import { SITE_AND_USER_FIELDS } from './context'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'

export type Checklist = PPMNode

type SiteQuery = { site_id?: SiteUuid } | void

const fillMissingSite = (query: SiteQuery) => ({
  site_id: query?.site_id ?? SITE_AND_USER_FIELDS.uuid_as_site_id().site_id,
})

// prettier-ignore
export const ChecklistService = createMaintenanceService({
  getChecklists: get<Checklist[], SiteQuery>('v3/checklist', fillMissingSite),
  addChecklist: post<Checklist, Draft<Checklist, 'Name'>>('v3/checklist', 'created_by', 'updated_by', 'uuid_as_site_id'),
  updateChecklist: put<Checklist, Change<Checklist>>('v3/checklist', 'updated_by', 'uuid_as_site_id'),
  deleteChecklist: deleteCall<unknown, WithUuid>('v3/checklist'),
})
