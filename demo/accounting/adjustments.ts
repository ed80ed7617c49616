import type { Adjustment } from '@/admin/accounting/adjustments/adjustment'
import { SAMPLE_UNITS } from '../books/plans'
import { createCrudHandlers, createPeriodFilters } from '../core/crudHandlers'
import { findById } from '../core/records'
import { refusal, acceptSheetImport, type Routes } from '../core/route'
import { dateInMonth } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'

const getAdjustments = lakeviewOnly((): Adjustment[] => [
  {
    id: 1,
    flat_no: SAMPLE_UNITS.twoPlans.flat_no,
    transaction_date: dateInMonth(0),
    amount: '350.50',
    remarks: 'Meter misread',
  },
  { id: 2, flat_no: SAMPLE_UNITS.inArrears.flat_no, transaction_date: dateInMonth(0), amount: 1200, remarks: null },
  {
    id: 3,
    flat_no: SAMPLE_UNITS.inArrears.flat_no,
    transaction_date: dateInMonth(-1, 12),
    amount: '-80.00',
    remarks: 'Rounding',
  },
])

const adjustmentHandlers = createCrudHandlers(getAdjustments, {
  name: 'adjustment',
  filters: {
    unit: 'flat_no',
    month: ({ transaction_date }, month) => transaction_date.replace('-', '').startsWith(month),
    ...createPeriodFilters<Adjustment>((row) => row.transaction_date),
  },
})

export const adjustmentRoutes: Routes = {
  'GET main/adjustmentByFlat/:unit': adjustmentHandlers.list('bare'),
  'GET main/adjustmentByDate/:from_date/:to_date': adjustmentHandlers.list('bare'),
  'GET main/adjustmentByYearMonth/:month': adjustmentHandlers.list('bare'),
  'GET main/adjustmentDetail/:id': ({ params }, site) =>
    findById(getAdjustments(site), params.id) ?? refusal('There is no such adjustment.'),
  'POST main/addAdjustment': (call, site) => {
    const { flatNo: flat_no, transactionDate: transaction_date, amount, remarks, userId } = call.body
    return userId
      ? adjustmentHandlers.add({ ...call, body: { flat_no, transaction_date, amount, remarks } }, site)
      : refusal('The unit has no bill yet.')
  },
  'PUT main/updateAdjustment': adjustmentHandlers.update,
  'GET main/deleteAdjustmentById/:id': adjustmentHandlers.remove,
  'POST main/importAdjustments': acceptSheetImport(),
}
