import { screenHandover } from '@/admin/services/screenHandover'
import { parseAmount, roundAmount } from '@/common/format/money'
import { getPlanId } from '@/common/society/plan'
import { getChosenUser } from '@/common/ui/inputs/unitChoice'
import type { CommonPaymentController } from './CommonPaymentController'

/**
 * Fills in the unit, the plan and the amount that another screen has stored for this one. `take` also deletes the
 * stored values, so they are used only once.
 */
export function applyScreenHandovers(entry: CommonPaymentController): void {
  const handedOverDue = screenHandover.take('objCtrl')
  const handedOverUnit = screenHandover.take('dataShare')
  const planId = getPlanId(handedOverUnit?.bill_type)
  const unitWithDue = handedOverUnit?.flat_no ? undefined : getChosenUser({ unit: handedOverDue?.flat_no })

  entry.selectUnit(handedOverUnit?.flat_no ?? unitWithDue, planId)
  if (unitWithDue) {
    const roundedAmount = Math.ceil(roundAmount(parseAmount(handedOverDue?.amount)))
    entry.updateEntry({
      ...entry.paymentObj,
      amount: roundedAmount > 0 ? roundedAmount : undefined,
      type_of_payment: 'PAYMENT',
    })
  }
}
