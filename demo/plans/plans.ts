import { PLAN_JSON_FIELDS, type Plan } from '@/common/society/plan'
import { createCrudHandlers, stringifyFields } from '../core/crudHandlers'
import type { Handler, Routes } from '../core/route'
import { createChangeLog } from './changes'

const planHandlers = createCrudHandlers<Plan>(({ society }) => society.billTypes, {
  name: 'bill plan',
  jsonFields: PLAN_JSON_FIELDS,
  getRefusalReason: ({ name }, others) =>
    others.some((other) => other.name === name) && 'A bill plan of this name exists.',
  getComputedFields: ({ id, code = `BP${id}`, template_name = 'standard' }) => ({ code, template_name }),
})

const planHistory = createChangeLog(
  ({ society }) => society.billTypes.map((plan) => stringifyFields(plan, PLAN_JSON_FIELDS)),
  {
    id: 'id',
  },
)

/** The client sends the codes of the charges as `chargeIds`. The plan stores them as `charges`. */
const withHistory = (save: Handler) =>
  planHistory.recordChanges(
    ({ body: { chargeIds, ...plan }, ...call }, site) => save({ ...call, body: { ...plan, charges: chargeIds } }, site),
    (_call, _site, { data }) => [data],
  )

export const planRoutes: Routes = {
  'POST main/:society/addBillType': withHistory(planHandlers.add),
  'POST main/:society/updateBillType': withHistory(planHandlers.update),
  'POST main/:society/updatebilltypeconfig': ({ body: { id, ...custom_bill_config }, ...call }, site) =>
    planHandlers.update({ ...call, body: { id, custom_bill_config } }, site),
  'GET main/society/:society/billplan/history': planHistory.list,
}
