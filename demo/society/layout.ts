import type { Constant } from '@/common/society/records'
import { unitsOf } from '../books/plans'
import { createCrudHandlers } from '../core/collection'
import type { Handler, Routes } from '../core/route'
import { unitRecord } from '../units/register'

const TAKEN = 'This name is in use.'

const constants = createCrudHandlers<Constant>(({ society }) => society.constantBySociety, {
  name: 'name',
  filters: { type: 'type' },
  getRefusalReason: (row, others) => others.some(({ type, name }) => type === row.type && name === row.name) && TAKEN,
})

const categories = createCrudHandlers(({ society }) => society.unitCategories, {
  name: 'category',
  getRefusalReason: (row, others) => others.some(({ name }) => name === row.name) && TAKEN,
})

const ofType =
  (type: string): Handler =>
  (call, site) =>
    constants.list('bare')({ ...call, params: { type } }, site)

/** For the calls that carry the name in another field. */
const namedBy =
  (field: string, handler: Handler): Handler =>
  ({ body: { [field]: name, ...rest }, ...call }, site) =>
    handler({ ...call, body: { ...rest, name } }, site)

export const layoutRoutes: Routes = {
  'GET main/constantBySociety/:type/:society': constants.list('bare'),
  'POST main/addsocietyConstant': constants.add,
  'POST main/updatesocietyConstant/:id': constants.update,
  'GET main/getAllTowers': ofType('tower'),
  'GET main/getAllCluster': ofType('block'),
  'POST main/addTower': namedBy('tower', constants.add),
  'POST main/updateTower': constants.update,
  'POST main/updateCluster': constants.update,
  'GET main/getAllFlatCategories': categories.list('bare'),
  'POST main/addFlatCategory': categories.add,
  'POST main/updateFlatCategory': namedBy('fc', categories.update),
  'GET main/getAllResidents': (_, site) => unitsOf(site).map((unit) => unitRecord(site, unit)),
}
