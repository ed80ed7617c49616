import type { Bill } from '@/admin/books/bill'
import { findPlan, getUsablePlans } from '@/admin/books/usablePlans'
import { isNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import type { Report } from '@/common/screen/Controller'
import type { PlanChoice } from '@/common/society/plan'
import { getRefusalReasons } from '@/common/society/reasonsOf'

export const isProvisional = ({ bill_no }: Bill) => bill_no === 'PROVISIONAL'

/** It stands by itself, outside every plan and cycle. */
export const isMiniBill = (bill: Bill) => Boolean(bill.generated_date) && !bill.bill_type && !bill.billing_cycle

export const checkManualBill = (plan?: PlanChoice) => findPlan(plan)?.custom_bill_config?.settings?.type === 'manual'

export const manualPlans = () => getUsablePlans().filter(({ id }) => checkManualBill(id))

export const needsIrn = (bill: Bill) =>
  !bill.irn && Number(findPlan(bill.bill_type)?.custom_bill_config?.irn_config?.enable) === 1

/** A refusal names each unit that it concerns. */
export const BY_UNIT: Report<ApiReply> = {
  failureText: getRefusalReasons,
  fallbackText: LANG.GETTING_SOME_PROBLEM_PLEASE_TRY_AGAIN,
}

/** Nothing is stored, so there is nothing to check when no reply comes. */
export const PREVIEWED: Report<ApiReply> = { ...BY_UNIT, successText: false, lostResponseText: '' }

export const UNLESS_ERROR: Report<ApiReply> = { ...BY_UNIT, isAccepted: isNoError }
