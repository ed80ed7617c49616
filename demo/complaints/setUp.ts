// The natures, areas and remarks that complaints are logged against.
import type { Area } from '@/common/complaints/complaintRecord'
import { createCrudHandlers } from '../core/collection'
import { success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { nextId } from '../core/sample'
import { perSite, lakeviewOnly } from '../core/share'
import { CUSTOM_AREAS, NATURES, STAFF_TYPES, SUB_NATURES } from './lookUps'

export const natures = perSite(() =>
  NATURES.map((nature, n) => ({
    ...nature,
    staff_type: STAFF_TYPES[n]?.name ?? null,
    staff_type_id: STAFF_TYPES[n]?.id,
  })),
)
export const subNatures = perSite(() => structuredClone(SUB_NATURES))
const sampleAreas = perSite(() => structuredClone(CUSTOM_AREAS))
const ties = lakeviewOnly(() => [{ id: 1, user_id: 4, custom_area_id: 141 }])
const remarks = perSite(() =>
  Object.entries({
    'COMPLAINT-STATUS': ['Work done and tested.', 'Resident not at home.', 'Waiting for parts.'],
    PAYMENT: ['Received at the office', 'Part payment', 'Paid by the tenant'],
  })
    .flatMap(([type, texts]) => texts.map((remarks) => ({ type, remarks })))
    .map((remark, n) => ({ id: n + 1, ...remark })),
)

const areasOf = (site: Site) =>
  [...site.society.constantBySociety, ...sampleAreas(site)].filter(({ type }) => type.endsWith('area')) as Area[]

const natureRegister = createCrudHandlers(natures, { name: 'nature' })
const subNatureRegister = createCrudHandlers(subNatures, { name: 'sub-nature' })
const remarkRegister = createCrudHandlers(remarks, {
  name: 'remark',
  filters: { type: 'type' },
  getRefusalReason: ({ remarks }) => !remarks && 'The remark is empty.',
})

const asNature =
  (handler: Handler): Handler =>
  ({ body: { complaint_category_id: id, complaint_category: name, ...rest }, ...call }, site) =>
    handler({ ...call, body: { ...rest, id, name } }, site)

const listTies: Handler = ({ params }, site) =>
  ties(site)
    .filter(({ user_id }) => !params.id || user_id === Number(params.id))
    .map((tie) => ({ ...tie, name: areasOf(site).find(({ id }) => id === tie.custom_area_id)?.name }))

export const complaintSetUpRoutes: Routes = {
  'GET main/getComplaintAndStaffType': (_, site) =>
    success(
      natures(site).map(({ id, name, ...rest }) => ({ complaint_category_id: id, complaint_category: name, ...rest })),
    ),
  'POST main/addComplaintAndStaffType': asNature(natureRegister.add),
  'POST main/updateComplaintAndStaffType': asNature(natureRegister.update),
  'POST main/addcomplaintsubcategory': subNatureRegister.add,
  'POST main/updatecomplaintsubcategory': subNatureRegister.update,

  'GET main/getAllCustomAndCommonArea': (_, site) => areasOf(site),
  'GET main/getAllCommonArea': (_, site) => areasOf(site).filter(({ type }) => type === 'commonarea'),
  'GET main/getAllCustomArea': (_, site) => areasOf(site).filter(({ type }) => type === 'customarea'),
  'POST main/updateCommonArea': createCrudHandlers(areasOf, { name: 'area' }).update,
  'GET main/getAllAssociatedCustomArea': listTies,
  'GET main/getCustomAreaByUserId/:id': listTies,
  'POST main/associateCustomConstant': ({ body }, site) => {
    for (const { user_id, custom_area_id } of body.custom_array as AnyRecord[]) {
      ties(site).push({ id: nextId(ties(site)), user_id, custom_area_id })
    }
    return success(undefined, 'The areas have been associated.')
  },
  'POST main/deleteAssociatedCustomArea': createCrudHandlers(ties, { name: 'association' }).remove,

  'GET main/getcustomremark': remarkRegister.list(),
  'POST main/addcustomremark': remarkRegister.add,
  'POST main/deletecustomremark': remarkRegister.remove,
}
