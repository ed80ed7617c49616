// What contracts and compliance items have in common: they fall due, move through statuses, and are renewed.
import type { ApiReply } from '@/common/http/reply'
import type { getRights } from '@/common/rights/hasRight'
import type { AssetDisplay, Vendor } from '../records/asset'
import type { ByUuid, Category, Change, PPMNode, Rejudged } from '../records/node'

export interface Renewable extends PPMNode {
  Status: string
}

/** The records that one belongs to. */
export interface Links {
  asset?: AssetDisplay | null
  vendor?: Vendor | null
  category?: Category | null
}

export interface RenewableKind<T, Bundle> {
  formType: string
  right: Parameters<typeof getRights>[1]
  statuses: readonly string[]
  /** The key of the day on which it falls due. */
  dueKey: string
  /** System fields that the viewer has controls of its own for, besides name, description and status. */
  ownFields?: readonly string[]
  categories: () => Category[]
  read: (record: ByUuid) => Promise<ApiReply<Bundle[]>>
  recordIn: (bundle: Bundle) => T
  update: (change: Change<T>) => Promise<ApiReply>
  rejudge: (change: Change<T>) => Promise<ApiReply<Rejudged>>
  remove: (record: ByUuid) => Promise<ApiReply>
}

/** The hooks are callbacks, not events: a save may be answered after the viewer is gone, when it can no longer emit. */
export interface RenewableProps<T> {
  formData: T
  onSaved?: (record: T, links: Links) => unknown
  /** The status counts may have changed. */
  onUpdateStatus?: () => unknown
  /** Hears of the record that has a successor now. */
  onRenewed?: (record: T) => unknown
  onDeleted?: (record: T) => unknown
}
