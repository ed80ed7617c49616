import type { Amount } from '@/common/format/money'
import type { WithUuid, PPMNode } from './node'

export interface Warehouse extends PPMNode {
  Address?: string
  Active?: boolean
}

export interface ItemSummary {
  _ID: number
  /** The item's name. */
  n: string
}

export interface Batch {
  'Manufacturer Batch': string
  'Manufactured Date': string
  'Purchase Date': string
  warehouse?: string
}

export interface Tax extends WithUuid {
  /** The rate in per cent. */
  Rate: Amount
}

export interface Unit extends WithUuid {
  Unit: string
}

/** The reason for which stock was adjusted, returned or moved. */
export interface Reason extends WithUuid {
  Reason: string
}

export const STOCK_NUMBER_PREFIXES = {
  RECEIVE_STOCK: 'REC',
  ISSUE_STOCK: 'ISS',
  TRANSFER_STOCK: 'TRA',
  ADJUST_STOCK: 'ADJ',
  RETURN_STOCK: 'RET',
  PURCHASE_ORDER: 'PRO',
  PURCHASE_REQUEST: 'PRQ',
} as const

export type SequenceKind = keyof typeof STOCK_NUMBER_PREFIXES
