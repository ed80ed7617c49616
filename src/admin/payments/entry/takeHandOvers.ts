import { screenHandover } from '@/admin/services/handOver'
import { parseAmount, roundAmount } from '@/common/format/money'
import { getPlanId } from '@/common/society/plan'
import { getChosenUser } from '@/common/ui/inputs/unitChoice'
import type { CommonPaymentController } from './CommonPaymentController'

/** Puts what other screens have left into the form, once. */
export function takeHandOvers(entry: CommonPaymentController): void {
  const due = screenHandover.take('objCtrl')
  const shared = screenHandover.take('dataShare')
  const plan = getPlanId(shared?.bill_type)
  const owing = shared?.flat_no ? undefined : getChosenUser({ unit: due?.flat_no })

  entry.selectUnit(shared?.flat_no ?? owing, plan)
  if (owing) {
    const whole = Math.ceil(roundAmount(parseAmount(due?.amount)))
    entry.edit({ ...entry.paymentObj, amount: whole > 0 ? whole : undefined, type_of_payment: 'PAYMENT' })
  }
}
