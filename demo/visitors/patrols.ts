import type { Checkpoint, PatrolPath, PatrolRule } from '@/admin/security/patrols/patrol'
import { createCrudHandlers } from '../core/crudHandlers'
import { success, type Handler, type Routes } from '../core/route'
import { DAY, dayFromToday, nthInCycle, times } from '../core/sampleHelpers'
import { lakeviewOnly } from '../core/perSite'

const PATROL_PATH = 'visitor/v1/society/:site/patroling'

const patrolPaths = lakeviewOnly((): PatrolPath[] => [
  { id: 1, name: 'Boundary wall' },
  { id: 2, name: 'Basement' },
])

const checkpoints = lakeviewOnly((): Checkpoint[] =>
  ['Main gate', 'Pump house', 'Club house', 'Rear gate', 'Ramp', 'Generator room'].map((name, n) => {
    return { id: n + 1, name, group_id: n < 4 ? 1 : '2', order: (n % 4) + 1 }
  }),
)

const patrolRules = lakeviewOnly((): PatrolRule[] => [
  { id: 1, name: 'Day watch', group_id: 1, from: '08:00', to: '16:00', frequency: '120', remarks: 'Try every lock.' },
])

const pathHandlers = createCrudHandlers(patrolPaths, { name: 'path' })
const ruleHandlers = createCrudHandlers(patrolRules, { name: 'rule' })
const checkpointHandlers = createCrudHandlers(checkpoints, {
  name: 'checkpoint',
  // A new checkpoint is inserted before the one that has its place. Without a place, it comes last.
  getComputedFields: ({ id, order }, { method }) =>
    method === 'POST' ? { order: order ? Number(order) - 0.5 : 100 + id } : {},
})

const listCheckpoints: Handler = (_, site) => {
  const sortedCheckpoints = checkpoints(site).sort((one, other) => Number(one.order) - Number(other.order))
  const getPathCheckpoints = (checkpoint: Checkpoint) =>
    sortedCheckpoints.filter(({ group_id }) => Number(group_id) === Number(checkpoint.group_id))
  return success(
    sortedCheckpoints.map((checkpoint) =>
      Object.assign(checkpoint, { order: getPathCheckpoints(checkpoint).indexOf(checkpoint) + 1 }),
    ),
  )
}

/** On each day, three of four rounds took place. The last of them misses a checkpoint. */
const listRounds: Handler = ({ query }, site) => {
  const pathCheckpoints = checkpoints(site).filter(({ group_id }) => String(group_id) === query.group_id)
  const days = query.from ? [query.from.split(' ')[0].replace(/\b\d\b/g, '0$&')] : times(7, (n) => dayFromToday(n - 6))
  const createRound = (date: string, n: number) =>
    pathCheckpoints.slice(0, n === 2 ? -1 : undefined).map(({ id }, at) => ({
      location_id: id,
      guard_name: nthInCycle(['Bahadur Thapa', 'Sunil Kamble'], n),
      created_at: `${date} 0${3 + 2 * n}:${10 + (at % 50)}:00`,
    }))
  const data1 = Object.fromEntries(days.map((date) => [date, times(3, (n) => createRound(date, n))]))
  const dayCount = pathCheckpoints.length ? days.length : 0
  return {
    status: 'success',
    data1,
    report: { expected: 4 * dayCount, actual: 3 * dayCount, incomplete: dayCount, missed: dayCount },
  }
}

/** Agrees with `listRounds`: each day, a path misses one of four rounds, and one checkpoint of another round. */
const getPatrolFigures: Handler = ({ query }, site) => {
  const days = Math.max(0, (Date.parse(query.to) - Date.parse(query.from)) / DAY + 1)
  const pathCount = new Set(checkpoints(site).map(({ group_id }) => Number(group_id))).size
  const checkpointCount = checkpoints(site).length
  return success({
    missed_rounds: { total: 4 * pathCount * days, missed: pathCount * days },
    missed_checkpoints: { total: 4 * checkpointCount * days, missed: String((checkpointCount + pathCount) * days) },
  })
}

export const patrolRoutes: Routes = {
  'GET patrol/getPatrolling': getPatrolFigures,
  [`GET ${PATROL_PATH}/group`]: pathHandlers.list(),
  [`POST ${PATROL_PATH}/group`]: pathHandlers.add,
  [`PUT ${PATROL_PATH}/group`]: pathHandlers.update,
  [`GET ${PATROL_PATH}/location`]: listCheckpoints,
  [`POST ${PATROL_PATH}/location`]: checkpointHandlers.add,
  [`PUT ${PATROL_PATH}/location`]: checkpointHandlers.update,
  [`DELETE ${PATROL_PATH}/location`]: checkpointHandlers.remove,
  [`GET ${PATROL_PATH}/rule`]: ruleHandlers.list(),
  [`POST ${PATROL_PATH}/rule`]: ruleHandlers.add,
  [`PUT ${PATROL_PATH}/rule`]: ruleHandlers.update,
  [`GET ${PATROL_PATH}/log`]: listRounds,
}
