// The common parts of contracts and compliance items. Both have a due date and a status, and can be renewed.
import type { ApiReply } from '@/common/http/reply'
import type { getRights } from '@/common/rights/hasRight'
import type { AssetSummary, Vendor } from '../records/asset'
import type { WithUuid, Category, Change, PPMNode, UpdatedStatus } from '../records/node'

export interface Renewable extends PPMNode {
  Status: string
}

/** The records that a contract or compliance item is linked to. */
export interface LinkedRecords {
  asset?: AssetSummary | null
  vendor?: Vendor | null
  category?: Category | null
}

export interface RenewableConfig<T, RecordWithLinks> {
  formType: string
  rightsModule: Parameters<typeof getRights>[1]
  statuses: readonly string[]
  /** The key of the due date. */
  dueDateKey: string
  /** Fields that the viewer doesn't list with the others, because they have their own inputs. */
  fieldsWithSeparateInput?: readonly string[]
  getCategories: () => Category[]
  requestRecordWithLinks: (record: WithUuid) => Promise<ApiReply<RecordWithLinks[]>>
  getRecord: (bundle: RecordWithLinks) => T
  updateRecord: (change: Change<T>) => Promise<ApiReply>
  recalculateStatus: (change: Change<T>) => Promise<ApiReply<UpdatedStatus>>
  deleteRecord: (record: WithUuid) => Promise<ApiReply>
}

/** The functions are callbacks instead of events, because a viewer that was closed during a save can't emit events. */
export interface RenewableProps<T> {
  formData: T
  onSaved?: (record: T, links: LinkedRecords) => unknown
  /** Called when the number of records with each status may have changed. */
  onUpdateStatus?: () => unknown
  /** Called with the old record when it has been renewed. */
  onRenewed?: (record: T) => unknown
  onDeleted?: (record: T) => unknown
}
