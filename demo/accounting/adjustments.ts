import type { Adjustment } from '@/admin/accounting/adjustments/adjustment'
import { UNITS } from '../books/plans'
import { collection, period } from '../core/collection'
import { findById } from '../core/records'
import { refusal, sheetImport, type Routes } from '../core/route'
import { dayOfMonth } from '../core/sample'
import { shareOfLakeview } from '../core/share'

const adjustmentsOf = shareOfLakeview((): Adjustment[] => [
  {
    id: 1,
    flat_no: UNITS.twoPlans.flat_no,
    transaction_date: dayOfMonth(0),
    amount: '350.50',
    remarks: 'Meter misread',
  },
  { id: 2, flat_no: UNITS.inArrears.flat_no, transaction_date: dayOfMonth(0), amount: 1200, remarks: null },
  {
    id: 3,
    flat_no: UNITS.inArrears.flat_no,
    transaction_date: dayOfMonth(-1, 12),
    amount: '-80.00',
    remarks: 'Rounding',
  },
])

const register = collection(adjustmentsOf, {
  name: 'adjustment',
  filters: {
    unit: 'flat_no',
    month: ({ transaction_date }, month) => transaction_date.replace('-', '').startsWith(month),
    ...period<Adjustment>((row) => row.transaction_date),
  },
})

export const adjustmentRoutes: Routes = {
  'GET main/adjustmentByFlat/:unit': register.list('bare'),
  'GET main/adjustmentByDate/:from_date/:to_date': register.list('bare'),
  'GET main/adjustmentByYearMonth/:month': register.list('bare'),
  'GET main/adjustmentDetail/:id': ({ params }, site) =>
    findById(adjustmentsOf(site), params.id) ?? refusal('There is no such adjustment.'),
  'POST main/addAdjustment': (call, site) => {
    const { flatNo: flat_no, transactionDate: transaction_date, amount, remarks, userId } = call.body
    return userId
      ? register.add({ ...call, body: { flat_no, transaction_date, amount, remarks } }, site)
      : refusal('The unit has no bill yet.')
  },
  'PUT main/updateAdjustment': register.change,
  'GET main/deleteAdjustmentById/:id': register.remove,
  'POST main/importAdjustments': sheetImport(),
}
