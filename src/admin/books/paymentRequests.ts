import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'

/**
 * Loads payments, debit notes and credit notes. The service filters them and splits them into pages. Convert each row
 * with `parsePayment`.
 */
export const loadPayments = (query: Query) => DataService.getPMTRequest(DataService.societyPath('getpayments'), query)

/** Loads the accounts to which debit notes ("DR") or credit notes ("CR") can be booked. */
export const loadNoteAccounts = (type: 'DR' | 'CR') =>
  DataService.getPMTRequest(DataService.societyPath('getpaymentsaccount'), { type })
