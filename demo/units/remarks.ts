import { findUnit } from '../books/plans'
import { collection } from '../core/collection'
import type { Loose, Routes } from '../core/route'
import { share, shareOfLakeview } from '../core/share'

const categories = share(() => ['Accounts', 'Legal', 'Security'].map((name, n) => ({ id: n + 1, name })))

const remarks = shareOfLakeview((site) =>
  [
    { flat_no: 'A-101', remark: 'Pays every quarter by cheque.', category: categories(site)[0] },
    { flat_no: 'A-101', remark: 'A spare key is kept at the main gate.', category: categories(site)[2] },
    { flat_no: 'A-102', remark: 'The sale deed is awaited.', category: categories(site)[1] },
  ].map((row, n): Loose & { id: number } => ({ id: n + 1, user_id: findUnit(site, row.flat_no)?.id, ...row })),
)

const categoryRegister = collection(categories, {
  name: 'category',
  refuse: (row, others) => others.some(({ name }) => name === row.name) && 'This category exists.',
})

const register = collection(remarks, {
  name: 'remark',
  filters: { flat_no: 'flat_no', remark_category_id: ({ category }, id) => category.id === Number(id) },
  complete: (row, _, site) => ({
    category: row.category ?? categories(site).find(({ id }) => id === row.remark_category_id),
  }),
})

export const remarkRoutes: Routes = {
  'GET main/allunitremarkscategories': categoryRegister.list(),
  'POST main/addremarkscategory': categoryRegister.add,
  'POST main/unitremarks': register.list(),
  'POST main/addunitremark': register.add,
  'POST main/editunitremarks': register.change,
  'DELETE main/unitremark': register.remove,
}
