import type { Contract, ContractWithLinks, ContractRow } from '@/vantix/records/contract'
import type { WithUuid, Change, Draft, Period, UpdatedStatus } from '@/vantix/records/node'
import type { StatusCount } from '@/vantix/records/workOrder'
import { deleteCall, get, createMaintenanceService, post, put } from './createService'
import { pickFields } from './inputSteps'

/** `from` is the first day of the period. "0000-00-00" means all time. */
type ContractPeriod = { from: string; to?: string | null }

/** The status has the key `status` in this request, but `Status` in the requests of other lists. */
export type ContractQuery = ContractPeriod & { status: string; page_no: number }

/** The service expects the text "null" if a period has no end. */
const fillMissingEnd = (query: ContractPeriod) => ({ ...query, to: query.to ?? 'null' })

// prettier-ignore
export const AMCService = createMaintenanceService({
  getAmcByFilter: get<ContractRow[], ContractQuery>('v3/amc/filter', fillMissingEnd, 'site_id'),
  filterAmcOnStr: get<ContractRow[], { str: string; page_no: number }>('v3/amc/filter/str', 'site_id'),
  getAmcByDates: get<Pick<ContractRow, 'amc'>[], Period>('v3/amc/filter/calender', ({ to, from }) => ({ to, from }), 'site_id'),
  getAmcStatCount: get<StatusCount[], ContractPeriod>('v3/amc/stats', fillMissingEnd, 'site_id'),
  getAmcByUuid: get<ContractWithLinks[], WithUuid>('v3/amc', pickFields('uuid'), 'site_id'),

  /** Also used for a renewal, which is a new contract. */
  addAmc: post<Contract, Draft<Contract, 'Name'>>('v3/amc', 'site_uuid', 'created_by'),
  updateAmc: put<Contract, Change<Contract>>('v3/amc', 'site_uuid', 'updated_by'),
  deleteAmc: deleteCall<unknown, WithUuid>('v3/amc', pickFields('uuid')),
  /** Makes the service update the status. Call it after a change of the last day (`To`) or of `_auto_status_open`. */
  actionAmcUpdate: post<UpdatedStatus, Change<Contract>>('v3/action/amcupdate'),
})
