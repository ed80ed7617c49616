import type { Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'

/** Payments and notes, as the payment service filters and pages them. `readPayment` reads a row. */
export const getPayments = (query: Query) => DataService.getPMTRequest(DataService.societyPath('getpayments'), query)

/** The accounts that debit notes, or credit notes, are booked to. */
export const getNoteAccounts = (type: 'DR' | 'CR') =>
  DataService.getPMTRequest(DataService.societyPath('getpaymentsaccount'), { type })
