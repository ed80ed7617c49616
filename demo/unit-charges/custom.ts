import { getTaxes } from '../books/taxes'
import { getCustomCharges } from '../books/unitTerms'
import { createCrudHandlers } from '../core/crudHandlers'
import { acceptSheetImport, type Routes } from '../core/route'

const customChargeHandlers = createCrudHandlers(getCustomCharges, {
  name: 'custom charge',
  filters: { charge_id: 'charge_id', flat_no: 'flat_no', disabled: 'disabled' },
  getRefusalReason: (row, others) =>
    others.some(({ flat_no, charge_id }) => flat_no === row.flat_no && charge_id === row.charge_id) &&
    'The unit already has its own rate for this charge.',
})

export const customChargeRoutes: Routes = {
  'GET main/getTax/:id': createCrudHandlers(getTaxes, {
    filters: { id: 'id' },
    jsonFields: ['gl_code', 'rules'],
  }).list(),
  'GET main/usercustomcharges': customChargeHandlers.list(),
  'POST main/usercustomcharge': (call, site) =>
    (call.body.id ? customChargeHandlers.update : customChargeHandlers.add)(call, site),
  'DELETE main/usercustomcharge/:id': customChargeHandlers.remove,
  'POST main/import/customcharge': acceptSheetImport(),
}
