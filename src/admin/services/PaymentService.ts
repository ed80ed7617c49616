import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'

export interface AccountingPeriod {
  start_date: string
  end_date: string
}

const getPaymentPath = (path: string) => `v1/${DataService.addSociety(path)}`

export const PaymentService = {
  syncToAccount: () => DataService.postPMTRequest(getPaymentPath('syncpaymenttoaccount')),

  getDefaultAccountingPeriod: () =>
    DataService.getPMTRequest<ApiReply<AccountingPeriod[]>>(getPaymentPath('accountingperiod?is_default=1')),

  /** The list is in the reply's `message`, not in its `data`. */
  getCallMerchants: <Merchant>() =>
    DataService.getPMTRequest<Pick<ApiReply, 'status'> & { message?: Merchant[] | string }>(
      getPaymentPath('merchants'),
    ),

  getPayments: <Payment>(filter: object) =>
    DataService.postPMTRequest<ApiReply<Payment[]>>(getPaymentPath('getpayments'), filter),
}
