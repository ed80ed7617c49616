import type { Bill } from '@/admin/books/bill'
import { findPlan, getUsablePlans } from '@/admin/books/usablePlans'
import { hasNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { SendOptions } from '@/common/screen/Controller'
import type { PlanChoice } from '@/common/society/plan'
import { getRefusalReasons } from '@/common/society/refusalReasons'

export const isProvisional = ({ bill_no }: Bill) => bill_no === 'PROVISIONAL'

/** A mini bill is written by hand, without a plan and a cycle. */
export const isMiniBill = (bill: Bill) => Boolean(bill.generated_date) && !bill.bill_type && !bill.billing_cycle

export const checkManualBill = (plan?: PlanChoice) => findPlan(plan)?.custom_bill_config?.settings?.type === 'manual'

export const getManualPlans = () => getUsablePlans().filter(({ id }) => checkManualBill(id))

export const needsIrn = (bill: Bill) =>
  !bill.irn && Number(findPlan(bill.bill_type)?.custom_bill_config?.irn_config?.enable) === 1

/** For requests that change bills. If the service refuses, the error message contains the reasons for each unit. */
export const BILL_WRITE_OPTIONS: SendOptions<ApiReply> = {
  failureText: getRefusalReasons,
  fallbackText: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
}

/** A preview stores nothing. So if no reply arrives, the person isn't asked to check whether the bills were stored. */
export const BILL_PREVIEW_OPTIONS: SendOptions<ApiReply> = {
  ...BILL_WRITE_OPTIONS,
  successText: false,
  lostResponseText: '',
}

export const ACCEPT_UNLESS_ERROR_OPTIONS: SendOptions<ApiReply> = { ...BILL_WRITE_OPTIONS, isAccepted: hasNoError }
