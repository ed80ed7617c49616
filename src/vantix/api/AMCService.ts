import type { Contract, ContractBundle, ContractRow } from '@/vantix/records/contract'
import type { ByUuid, Change, Draft, Period, Rejudged } from '@/vantix/records/node'
import type { StatusCount } from '@/vantix/records/workOrder'
import { deleteCall, get, maintenanceService, post, put } from './maintenanceService'
import { only } from './shapes'

/** From "0000-00-00" for all time. */
type Since = { from: string; to?: string | null }

/** Unlike the other lists, this one spells `status` in lower case. */
export type ContractQuery = Since & { status: string; page_no: number }

/** The service knows a period without an end by the text "null". */
const openEnded = (query: Since) => ({ ...query, to: query.to ?? 'null' })

// prettier-ignore
export const AMCService = maintenanceService({
  getAmcByFilter: get<ContractRow[], ContractQuery>('v3/amc/filter', openEnded, 'site_id'),
  filterAmcOnStr: get<ContractRow[], { str: string; page_no: number }>('v3/amc/filter/str', 'site_id'),
  getAmcByDates: get<Pick<ContractRow, 'amc'>[], Period>('v3/amc/filter/calender', ({ to, from }) => ({ to, from }), 'site_id'),
  getAmcStatCount: get<StatusCount[], Since>('v3/amc/stats', openEnded, 'site_id'),
  getAmcByUuid: get<ContractBundle[], ByUuid>('v3/amc', only('uuid'), 'site_id'),

  /** A renewal is a new contract too. */
  addAmc: post<Contract, Draft<Contract, 'Name'>>('v3/amc', 'site_uuid', 'created_by'),
  updateAmc: put<Contract, Change<Contract>>('v3/amc', 'site_uuid', 'updated_by'),
  deleteAmc: deleteCall<unknown, ByUuid>('v3/amc', only('uuid')),
  /** After a change of "To" or `_auto_status_open`. */
  actionAmcUpdate: post<Rejudged, Change<Contract>>('v3/action/amcupdate'),
})
