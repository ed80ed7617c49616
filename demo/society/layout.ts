import type { Constant } from '@/common/society/records'
import { getUnits } from '../books/plans'
import { createCrudHandlers } from '../core/crudHandlers'
import type { Handler, Routes } from '../core/route'
import { toUnitRecord } from '../units/register'

const NAME_IN_USE = 'This name is in use.'

const constantHandlers = createCrudHandlers<Constant>(({ society }) => society.constantBySociety, {
  name: 'name',
  filters: { type: 'type' },
  getRefusalReason: (row, others) =>
    others.some(({ type, name }) => type === row.type && name === row.name) && NAME_IN_USE,
})

const categoryHandlers = createCrudHandlers(({ society }) => society.unitCategories, {
  name: 'category',
  getRefusalReason: (row, others) => others.some(({ name }) => name === row.name) && NAME_IN_USE,
})

const listConstantsOfType =
  (type: string): Handler =>
  (call, site) =>
    constantHandlers.list('bare')({ ...call, params: { type } }, site)

/** For requests that send the name in another field, such as `tower`. */
const withNameFromField =
  (field: string, handler: Handler): Handler =>
  ({ body: { [field]: name, ...rest }, ...call }, site) =>
    handler({ ...call, body: { ...rest, name } }, site)

export const layoutRoutes: Routes = {
  'GET main/constantBySociety/:type/:society': constantHandlers.list('bare'),
  'POST main/addsocietyConstant': constantHandlers.add,
  'POST main/updatesocietyConstant/:id': constantHandlers.update,
  'GET main/getAllTowers': listConstantsOfType('tower'),
  'GET main/getAllCluster': listConstantsOfType('block'),
  'POST main/addTower': withNameFromField('tower', constantHandlers.add),
  'POST main/updateTower': constantHandlers.update,
  'POST main/updateCluster': constantHandlers.update,
  'GET main/getAllFlatCategories': categoryHandlers.list('bare'),
  'POST main/addFlatCategory': categoryHandlers.add,
  'POST main/updateFlatCategory': withNameFromField('fc', categoryHandlers.update),
  'GET main/getAllResidents': (_, site) => getUnits(site).map((unit) => toUnitRecord(site, unit)),
}
