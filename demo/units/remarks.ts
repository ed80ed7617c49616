import { findUnit } from '../books/plans'
import { createCrudHandlers } from '../core/crudHandlers'
import type { AnyRecord, Routes } from '../core/route'
import { perSite, lakeviewOnly } from '../core/perSite'

const categories = perSite(() => ['Accounts', 'Legal', 'Security'].map((name, n) => ({ id: n + 1, name })))

const remarks = lakeviewOnly((site) =>
  [
    { flat_no: 'A-101', remark: 'Pays every quarter by cheque.', category: categories(site)[0] },
    { flat_no: 'A-101', remark: 'A spare key is kept at the main gate.', category: categories(site)[2] },
    { flat_no: 'A-102', remark: 'The sale deed is awaited.', category: categories(site)[1] },
  ].map((row, n): AnyRecord & { id: number } => ({ id: n + 1, user_id: findUnit(site, row.flat_no)?.id, ...row })),
)

const categoryHandlers = createCrudHandlers(categories, {
  name: 'category',
  getRefusalReason: (row, others) => others.some(({ name }) => name === row.name) && 'This category exists.',
})

const remarkHandlers = createCrudHandlers(remarks, {
  name: 'remark',
  filters: { flat_no: 'flat_no', remark_category_id: ({ category }, id) => category.id === Number(id) },
  getComputedFields: (row, _, site) => ({
    category: row.category ?? categories(site).find(({ id }) => id === row.remark_category_id),
  }),
})

export const remarkRoutes: Routes = {
  'GET main/allunitremarkscategories': categoryHandlers.list(),
  'POST main/addremarkscategory': categoryHandlers.add,
  'POST main/unitremarks': remarkHandlers.list(),
  'POST main/addunitremark': remarkHandlers.add,
  'POST main/editunitremarks': remarkHandlers.update,
  'DELETE main/unitremark': remarkHandlers.remove,
}
