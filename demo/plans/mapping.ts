import type { Plan } from '@/common/society/plan'
import { findUnit, unitPlans, unitsOf } from '../books/plans'
import { refusal, sheetImport, success, type Handler, type Routes, type Site } from '../core/route'
import { changeLog } from './changes'

const unitsIn = (site: Site, { id }: Plan) =>
  unitsOf(site).flatMap((unit) => (unitPlans(site).get(unit.id)?.includes(id) ? unit.flat_no : []))

const mappingOf = (site: Site, plan: Plan) => ({ code: plan.code, users: JSON.stringify(unitsIn(site, plan)) })

const history = changeLog((site) => site.society.billTypes.map((plan) => mappingOf(site, plan)), { code: 'code' })

const recorded = (change: Handler, idField: string) =>
  history.recording(change, ({ body }, site) =>
    site.society.billTypes.filter(({ id }) => id === Number(body[idField])).map((plan) => mappingOf(site, plan)),
  )

/** With `append` or `remove` the other units stay as they are; otherwise the list is all that the plan has. */
const associate: Handler = ({ body: { billTypeId, users, append, remove } }, site) => {
  const plan = Number(billTypeId)
  for (const { id, flat_no } of unitsOf(site)) {
    const isNamed = users.includes(flat_no)
    if (!isNamed && (append || remove)) continue
    const others = (unitPlans(site).get(id) ?? []).filter((other) => other !== plan)
    unitPlans(site).set(id, isNamed && !remove ? [...others, plan] : others)
  }
  const done = remove ? 'removed' : append ? 'added' : 'mapped'
  return { status: 'success', message: '', metadata: `The bill plan has been ${done}.` }
}

const move: Handler = ({ body }, site) => {
  const unit = findUnit(site, body.unit)
  if (!unit) return refusal('There is no such unit.')
  unitPlans(site).set(unit.id, [Number(body.billtypeId)])
  return success(undefined, 'The bill plan of the unit has been changed.')
}

export const mappingRoutes: Routes = {
  'POST main/:society/billtypeusers': ({ body }, site) => {
    const plan = site.society.billTypes.find(({ code }) => code === body.code)
    return plan ? success(mappingOf(site, plan).users) : refusal('There is no such bill plan.')
  },
  'POST main/:society/associateuserbilltype': recorded(associate, 'billTypeId'),
  'GET main/allBillTypeUser': (_, site) =>
    success(unitsOf(site).map(({ id, flat_no }) => ({ flat_no, bill_type: unitPlans(site).get(id)?.join() || null }))),
  'POST main/changeBillType/:society': recorded(move, 'billtypeId'),
  'POST main/:society/import/appendbilltype': sheetImport(),
  'POST main/:society/import/replacebilltype': sheetImport(),
  'GET main/society/:society/billplanmapping/history': history.list,
}
