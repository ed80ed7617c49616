/*
 * Serves the charges of a society, the history of their changes, the tax edits and a check for
 * charge formulas. Charges are changed through the shared handlers, and each changing route is
 * wrapped so that its result also goes into the history.
 */
import type { Charge } from '@/admin/books/charge'
import { formatMoney } from '@/common/format/money'
import { getCharges, toChargeRow } from '../books/charges'
import { evaluateFormula } from '../books/rates'
import { taxHandlers } from '../books/taxes'
import { createCrudHandlers, stringifyFields } from '../core/crudHandlers'
import { refusal, success, type Handler, type Routes } from '../core/route'
import { createChangeLog } from '../plans/changes'

const JSON_FIELDS = ['rules', 'config'] as const

const chargeHandlers = createCrudHandlers(getCharges, {
  name: 'charge',
  jsonFields: JSON_FIELDS,
  // This gives false when the code is free and the message when another charge has it.
  getRefusalReason: ({ code }, others) => others.some((other) => other.code === code) && 'This charge code is in use.',
  // An empty code is replaced by one made from the id, so charge 7 gets 1007. `active` defaults to
  // 1 only when undefined, which lets a 0 stand.
  getComputedFields: ({ id, code, active = 1 }: Charge) => ({ code: code || String(1000 + id), active }),
})

/**
 * The history starts with one ADD row for each existing charge.
 */
const chargeHistory = createChangeLog(
  (site) => getCharges(site).map((charge) => ({ ...stringifyFields(charge, JSON_FIELDS), operation: 'ADD' })),
  { id: 'id' },
)

/**
 * The logged row is the `data` of the handler's reply, so a wrapped handler has to return the
 * charge there.
 */
const withHistory = (change: Handler, operation: string) =>
  chargeHistory.recordChanges(change, (_call, _site, { data }) => [{ ...data, operation }])

/**
 * Without an id in the path, the filter keeps each charge.
 */
const listCharges: Handler = ({ params }, site) => {
  const charges = getCharges(site).filter(({ id }) => !params.id || id === Number(params.id))
  return success(charges.map((charge) => toChargeRow(site, charge)))
}

export const tariffRoutes: Routes = {
  'POST main/society/:society/tax': taxHandlers.add,
  'PUT main/society/:society/tax': taxHandlers.update,

  'GET main/getChargeById': listCharges,
  'GET main/getChargeById/:id': listCharges,
  'POST main/addCharge': withHistory(chargeHandlers.add, 'ADD'),
  'POST main/updateCharge': withHistory(chargeHandlers.update, 'UPDATE'),
  'GET main/switchStatus/billing_charges/:id': withHistory(chargeHandlers.toggle, 'STATUS'),
  'GET main/society/:society/charge/history': chargeHistory.list,
  'GET main/verifychargeformula': ({ query }) => {
    const result = evaluateFormula(query.formula ?? '')
    // The test is for undefined because 0 is a valid result.
    if (result === undefined) return refusal('The formula cannot be worked out.')
    return success(undefined, `The formula comes to ${formatMoney(result)}.`)
  },
}
