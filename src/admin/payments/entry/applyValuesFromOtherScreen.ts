import { valuesForNextScreen } from '@/admin/services/valuesForNextScreen'
import { parseAmount, roundAmount } from '@/common/format/money'
import { getPlanId } from '@/common/society/plan'
import { getUserOfChosenUnit } from '@/common/ui/inputs/unitChoice'
import type { CommonPaymentController } from './CommonPaymentController'

/**
 * Fills in the unit, the plan and the amount that another screen has stored for this one. `take` also deletes the
 * stored values, so they are used only once.
 */
export function applyValuesFromOtherScreen(entry: CommonPaymentController): void {
  const passedDue = valuesForNextScreen.take('objCtrl')
  const passedUnit = valuesForNextScreen.take('dataShare')
  const planId = getPlanId(passedUnit?.bill_type)
  const unitWithDue = passedUnit?.flat_no ? undefined : getUserOfChosenUnit({ unit: passedDue?.flat_no })

  entry.selectUnit(passedUnit?.flat_no ?? unitWithDue, planId)
  if (unitWithDue) {
    const roundedAmount = Math.ceil(roundAmount(parseAmount(passedDue?.amount)))
    entry.updateEntry({
      ...entry.paymentObj,
      amount: roundedAmount > 0 ? roundedAmount : undefined,
      type_of_payment: 'PAYMENT',
    })
  }
}
