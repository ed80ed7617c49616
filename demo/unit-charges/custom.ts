import { taxesOf } from '../books/taxes'
import { customChargesOf } from '../books/unitTerms'
import { createCrudHandlers } from '../core/collection'
import { sheetImport, type Routes } from '../core/route'

const register = createCrudHandlers(customChargesOf, {
  name: 'custom charge',
  filters: { charge_id: 'charge_id', flat_no: 'flat_no', disabled: 'disabled' },
  getRefusalReason: (row, others) =>
    others.some(({ flat_no, charge_id }) => flat_no === row.flat_no && charge_id === row.charge_id) &&
    'The unit already has its own rate for this charge.',
})

export const customChargeRoutes: Routes = {
  'GET main/getTax/:id': createCrudHandlers(taxesOf, { filters: { id: 'id' }, jsonFields: ['gl_code', 'rules'] }).list(),
  'GET main/usercustomcharges': register.list(),
  'POST main/usercustomcharge': (call, site) => (call.body.id ? register.update : register.add)(call, site),
  'DELETE main/usercustomcharge/:id': register.remove,
  'POST main/import/customcharge': sheetImport(),
}
