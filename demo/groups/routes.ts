import { LAKEVIEW } from '../accounts/people'
import { createCrudHandlers } from '../core/crudHandlers'
import { refusal, success, type Routes } from '../core/route'
import { perSite } from '../core/perSite'

/** The user ids of each group's members. The keys are the ids of constants of the type "group". */
const memberIdsByGroup = perSite(({ societyId }): Record<string, number[]> =>
  societyId === LAKEVIEW ? { 181: [4, 103, 104], 182: [6, 110, 121, 135] } : {},
)

const groupHandlers = createCrudHandlers(({ society }) => society.constantBySociety, {
  name: 'group',
  getRefusalReason: (row, others) =>
    others.some(({ type, name }) => type === 'group' && name === row.name) && 'This name is in use.',
})

export const groupRoutes: Routes = {
  'POST main/updateGroup': groupHandlers.update,
  'GET main/group-management/groups/:id/users': ({ params }, site) => {
    const user_ids = memberIdsByGroup(site)[params.id!]
    return success(user_ids && { group_id: Number(params.id), user_id: { user_ids } })
  },
  'POST main/group-management/groups/users': ({ body }, site) => {
    if (!body.group_id) return refusal('The group is missing.')
    const currentIds = body.action === 'append' ? (memberIdsByGroup(site)[body.group_id] ?? []) : []
    memberIdsByGroup(site)[body.group_id] = [...new Set([...currentIds, ...body.user_id.user_ids])]
    return success(undefined, 'The members have been saved.')
  },
}
