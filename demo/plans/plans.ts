import { PLAN_JSON_FIELDS, type Plan } from '@/common/society/plan'
import { createCrudHandlers, stringifyFields } from '../core/collection'
import type { Handler, Routes } from '../core/route'
import { changeLog } from './changes'

const planRegister = createCrudHandlers<Plan>(({ society }) => society.billTypes, {
  name: 'bill plan',
  jsonFields: PLAN_JSON_FIELDS,
  getRefusalReason: ({ name }, others) => others.some((other) => other.name === name) && 'A bill plan of this name exists.',
  getComputedFields: ({ id, code = `BP${id}`, template_name = 'standard' }) => ({ code, template_name }),
})

const history = changeLog(({ society }) => society.billTypes.map((plan) => stringifyFields(plan, PLAN_JSON_FIELDS)), {
  id: 'id',
})

/** The codes of the charges travel as `chargeIds`. */
const saving = (save: Handler) =>
  history.recording(
    ({ body: { chargeIds, ...plan }, ...call }, site) => save({ ...call, body: { ...plan, charges: chargeIds } }, site),
    (_call, _site, { data }) => [data],
  )

export const planRoutes: Routes = {
  'POST main/:society/addBillType': saving(planRegister.add),
  'POST main/:society/updateBillType': saving(planRegister.update),
  'POST main/:society/updatebilltypeconfig': ({ body: { id, ...custom_bill_config }, ...call }, site) =>
    planRegister.update({ ...call, body: { id, custom_bill_config } }, site),
  'GET main/society/:society/billplan/history': history.list,
}
