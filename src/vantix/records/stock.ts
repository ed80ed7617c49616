import type { Amount } from '@/common/format/money'
import type { ByUuid, PPMNode } from './node'

export interface Warehouse extends PPMNode {
  Address?: string
  Active?: boolean
}

export interface ItemDisplay {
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

export interface Tax extends ByUuid {
  /** In per cent. */
  Rate: Amount
}

export interface Unit extends ByUuid {
  Unit: string
}

/** Why stock was adjusted, returned or moved. */
export interface Reason extends ByUuid {
  Reason: string
}

/** The documents that a site numbers, with the letters that their numbers start with. */
export const STOCK_SEQUENCES = {
  RECEIVE_STOCK: 'REC',
  ISSUE_STOCK: 'ISS',
  TRANSFER_STOCK: 'TRA',
  ADJUST_STOCK: 'ADJ',
  RETURN_STOCK: 'RET',
  PURCHASE_ORDER: 'PRO',
  PURCHASE_REQUEST: 'PRQ',
} as const

export type SequenceKind = keyof typeof STOCK_SEQUENCES
