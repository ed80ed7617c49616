import type { SiteUuid } from '@/common/session/sessionRecord'
import type { ByUuid, Change, Draft, PPMNode } from '@/vantix/records/node'
import { CONTEXT } from './context'
import { deleteCall, get, maintenanceService, post, put } from './maintenanceService'

export type Checklist = PPMNode

type OfSite = { site_id?: SiteUuid } | void

const orOwnSite = (given: OfSite) => ({ site_id: given?.site_id ?? CONTEXT.uuid_as_site_id().site_id })

// prettier-ignore
export const ChecklistService = maintenanceService({
  getChecklists: get<Checklist[], OfSite>('v3/checklist', orOwnSite),
  addChecklist: post<Checklist, Draft<Checklist, 'Name'>>('v3/checklist', 'created_by', 'updated_by', 'uuid_as_site_id'),
  updateChecklist: put<Checklist, Change<Checklist>>('v3/checklist', 'updated_by', 'uuid_as_site_id'),
  deleteChecklist: deleteCall<unknown, ByUuid>('v3/checklist'),
})
