import type { Charge } from '@/admin/books/charge'
import { formatMoney } from '@/common/format/money'
import { chargesOf, listedCharge } from '../books/charges'
import { workOut } from '../books/rates'
import { taxRegister } from '../books/taxes'
import { createCrudHandlers, stringifyFields } from '../core/collection'
import { refusal, success, type Handler, type Routes } from '../core/route'
import { changeLog } from '../plans/changes'

const TEXTS = ['rules', 'config'] as const

const chargeRegister = createCrudHandlers(chargesOf, {
  name: 'charge',
  jsonFields: TEXTS,
  getRefusalReason: ({ code }, others) => others.some((other) => other.code === code) && 'This charge code is in use.',
  getComputedFields: ({ id, code, active = 1 }: Charge) => ({ code: code || String(1000 + id), active }),
})

const history = changeLog(
  (site) => chargesOf(site).map((charge) => ({ ...stringifyFields(charge, TEXTS), operation: 'ADD' })),
  { id: 'id' },
)

const recorded = (change: Handler, operation: string) =>
  history.recording(change, (_call, _site, { data }) => [{ ...data, operation }])

const found: Handler = ({ params }, site) => {
  const charges = chargesOf(site).filter(({ id }) => !params.id || id === Number(params.id))
  return success(charges.map((charge) => listedCharge(site, charge)))
}

export const tariffRoutes: Routes = {
  'POST main/society/:society/tax': taxRegister.add,
  'PUT main/society/:society/tax': taxRegister.update,

  'GET main/getChargeById': found,
  'GET main/getChargeById/:id': found,
  'POST main/addCharge': recorded(chargeRegister.add, 'ADD'),
  'POST main/updateCharge': recorded(chargeRegister.update, 'UPDATE'),
  'GET main/switchStatus/billing_charges/:id': recorded(chargeRegister.toggle, 'STATUS'),
  'GET main/society/:society/charge/history': history.list,
  'GET main/verifychargeformula': ({ query }) => {
    const result = workOut(query.formula ?? '')
    if (result === undefined) return refusal('The formula cannot be worked out.')
    return success(undefined, `The formula comes to ${formatMoney(result)}.`)
  },
}
