import { handOver } from '@/admin/services/handOver'
import { amount, round } from '@/common/format/money'
import { planId } from '@/common/society/plan'
import { userOf } from '@/common/ui/inputs/unitChoice'
import type { CommonPaymentController } from './CommonPaymentController'

/** Puts what other screens have left into the form, once. */
export function takeHandOvers(entry: CommonPaymentController): void {
  const due = handOver.take('objCtrl')
  const shared = handOver.take('dataShare')
  const plan = planId(shared?.bill_type)
  const owing = shared?.flat_no ? undefined : userOf({ unit: due?.flat_no })

  entry.selectUnit(shared?.flat_no ?? owing, plan)
  if (owing) {
    const whole = Math.ceil(round(amount(due?.amount)))
    entry.edit({ ...entry.paymentObj, amount: whole > 0 ? whole : undefined, type_of_payment: 'PAYMENT' })
  }
}
