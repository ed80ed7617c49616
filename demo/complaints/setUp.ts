// The natures, sub-natures and areas of complaints, and the standard remarks.
import type { Area } from '@/common/complaints/complaintRecord'
import { createCrudHandlers } from '../core/crudHandlers'
import { success, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { nextId } from '../core/sampleHelpers'
import { perSite, lakeviewOnly } from '../core/perSite'
import { CUSTOM_AREAS, NATURES, STAFF_TYPES, SUB_NATURES } from './lookUps'

export const natures = perSite(() =>
  NATURES.map((nature, n) => ({
    ...nature,
    staff_type: STAFF_TYPES[n]?.name ?? null,
    staff_type_id: STAFF_TYPES[n]?.id,
  })),
)
export const subNatures = perSite(() => structuredClone(SUB_NATURES))
const customAreas = perSite(() => structuredClone(CUSTOM_AREAS))
const areaAssignments = lakeviewOnly(() => [{ id: 1, user_id: 4, custom_area_id: 141 }])
const remarks = perSite(() =>
  Object.entries({
    'COMPLAINT-STATUS': ['Work done and tested.', 'Resident not at home.', 'Waiting for parts.'],
    PAYMENT: ['Received at the office', 'Part payment', 'Paid by the tenant'],
  })
    .flatMap(([type, texts]) => texts.map((remarks) => ({ type, remarks })))
    .map((remark, n) => ({ id: n + 1, ...remark })),
)

const getAreas = (site: Site) =>
  [...site.society.constantBySociety, ...customAreas(site)].filter(({ type }) => type.endsWith('area')) as Area[]

const natureHandlers = createCrudHandlers(natures, { name: 'nature' })
const subNatureHandlers = createCrudHandlers(subNatures, { name: 'sub-nature' })
const remarkHandlers = createCrudHandlers(remarks, {
  name: 'remark',
  filters: { type: 'type' },
  getRefusalReason: ({ remarks }) => !remarks && 'The remark is empty.',
})

const withNatureFields =
  (handler: Handler): Handler =>
  ({ body: { complaint_category_id: id, complaint_category: name, ...rest }, ...call }, site) =>
    handler({ ...call, body: { ...rest, id, name } }, site)

const listAreaAssignments: Handler = ({ params }, site) =>
  areaAssignments(site)
    .filter(({ user_id }) => !params.id || user_id === Number(params.id))
    .map((assignment) => ({
      ...assignment,
      name: getAreas(site).find(({ id }) => id === assignment.custom_area_id)?.name,
    }))

export const complaintSetUpRoutes: Routes = {
  'GET main/getComplaintAndStaffType': (_, site) =>
    success(
      natures(site).map(({ id, name, ...rest }) => ({ complaint_category_id: id, complaint_category: name, ...rest })),
    ),
  'POST main/addComplaintAndStaffType': withNatureFields(natureHandlers.add),
  'POST main/updateComplaintAndStaffType': withNatureFields(natureHandlers.update),
  'POST main/addcomplaintsubcategory': subNatureHandlers.add,
  'POST main/updatecomplaintsubcategory': subNatureHandlers.update,

  'GET main/getAllCustomAndCommonArea': (_, site) => getAreas(site),
  'GET main/getAllCommonArea': (_, site) => getAreas(site).filter(({ type }) => type === 'commonarea'),
  'GET main/getAllCustomArea': (_, site) => getAreas(site).filter(({ type }) => type === 'customarea'),
  'POST main/updateCommonArea': createCrudHandlers(getAreas, { name: 'area' }).update,
  'GET main/getAllAssociatedCustomArea': listAreaAssignments,
  'GET main/getCustomAreaByUserId/:id': listAreaAssignments,
  'POST main/associateCustomConstant': ({ body }, site) => {
    for (const { user_id, custom_area_id } of body.custom_array as AnyRecord[]) {
      areaAssignments(site).push({ id: nextId(areaAssignments(site)), user_id, custom_area_id })
    }
    return success(undefined, 'The areas have been associated.')
  },
  'POST main/deleteAssociatedCustomArea': createCrudHandlers(areaAssignments, { name: 'association' }).remove,

  'GET main/getcustomremark': remarkHandlers.list(),
  'POST main/addcustomremark': remarkHandlers.add,
  'POST main/deletecustomremark': remarkHandlers.remove,
}
