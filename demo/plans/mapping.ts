import type { Plan } from '@/common/society/plan'
import { findUnit, planIdsByUser, getUnits } from '../books/plans'
import { refusal, acceptSheetImport, success, type Handler, type Routes, type Site } from '../core/route'
import { createChangeLog } from './changes'

const getPlanUnitNumbers = (site: Site, { id }: Plan) =>
  getUnits(site).flatMap((unit) => (planIdsByUser(site).get(unit.id)?.includes(id) ? unit.flat_no : []))

const createMappingRow = (site: Site, plan: Plan) => ({
  code: plan.code,
  users: JSON.stringify(getPlanUnitNumbers(site, plan)),
})

const mappingHistory = createChangeLog((site) => site.society.billTypes.map((plan) => createMappingRow(site, plan)), {
  code: 'code',
})

const withHistory = (change: Handler, idField: string) =>
  mappingHistory.recordChanges(change, ({ body }, site) =>
    site.society.billTypes.filter(({ id }) => id === Number(body[idField])).map((plan) => createMappingRow(site, plan)),
  )

/** With `append` or `remove`, only the units in `users` change. Otherwise all other units lose the plan. */
const mapUnits: Handler = ({ body: { billTypeId, users, append, remove } }, site) => {
  const plan = Number(billTypeId)
  for (const { id, flat_no } of getUnits(site)) {
    const isRequested = users.includes(flat_no)
    if (!isRequested && (append || remove)) continue
    const otherPlanIds = (planIdsByUser(site).get(id) ?? []).filter((other) => other !== plan)
    planIdsByUser(site).set(id, isRequested && !remove ? [...otherPlanIds, plan] : otherPlanIds)
  }
  const outcome = remove ? 'removed' : append ? 'added' : 'mapped'
  return { status: 'success', message: '', metadata: `The bill plan has been ${outcome}.` }
}

const changeUnitPlan: Handler = ({ body }, site) => {
  const unit = findUnit(site, body.unit)
  if (!unit) return refusal('There is no such unit.')
  planIdsByUser(site).set(unit.id, [Number(body.billtypeId)])
  return success(undefined, 'The bill plan of the unit has been changed.')
}

export const mappingRoutes: Routes = {
  'POST main/:society/billtypeusers': ({ body }, site) => {
    const plan = site.society.billTypes.find(({ code }) => code === body.code)
    return plan ? success(createMappingRow(site, plan).users) : refusal('There is no such bill plan.')
  },
  'POST main/:society/associateuserbilltype': withHistory(mapUnits, 'billTypeId'),
  'GET main/allBillTypeUser': (_, site) =>
    success(
      getUnits(site).map(({ id, flat_no }) => ({ flat_no, bill_type: planIdsByUser(site).get(id)?.join() || null })),
    ),
  'POST main/changeBillType/:society': withHistory(changeUnitPlan, 'billtypeId'),
  'POST main/:society/import/appendbilltype': acceptSheetImport(),
  'POST main/:society/import/replacebilltype': acceptSheetImport(),
  'GET main/society/:society/billplanmapping/history': mappingHistory.list,
}
