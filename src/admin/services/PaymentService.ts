import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'

export interface AccountingPeriod {
  start_date: string
  end_date: string
}

const own = (path: string) => `v1/${DataService.addSociety(path)}`

export const PaymentService = {
  syncToAccount: () => DataService.postPMTRequest(own('syncpaymenttoaccount')),

  getDefaultAccountingPeriod: () =>
    DataService.getPMTRequest<ApiReply<AccountingPeriod[]>>(own('accountingperiod?is_default=1')),

  /** This reply has its list in `message`. */
  getCallMerchants: <Merchant>() =>
    DataService.getPMTRequest<Pick<ApiReply, 'status'> & { message?: Merchant[] | string }>(own('merchants')),

  getPayments: <Payment>(filter: object) => DataService.postPMTRequest<ApiReply<Payment[]>>(own('getpayments'), filter),
}
