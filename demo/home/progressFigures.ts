// What the home's widgets ask about how far work orders have come, and who has done them.
import { parseAmount } from '@/common/format/money'
import { parseStoredList } from '@/vantix/records/node'
import { success, type Call, type Handler, type Routes, type Site } from '../core/route'
import { groupBy, HOUR } from '../core/sample'
import type { GraphNode } from '../maintenance/graph'
import { isClosed, raised } from './workOrderFigures'

const categoryOf = (wo: GraphNode, { graph }: Site) => graph.get('PPM_CATEGORY', wo.category_uuid)

function asked(call: Call, site: Site): GraphNode[] {
  const { from_date, to_date, category_ids } = call.query
  const chosen = category_ids?.split(',').map(Number)
  const orders = raised(call, site, from_date.slice(0, 10), to_date.slice(0, 10))
  return orders.filter((wo) => !chosen || chosen.includes(Number(categoryOf(wo, site)?._ID)))
}

const shortRow = (wo: GraphNode) => ({
  ...{ sq: wo['Sequence No'], n: wo.Name, s: wo.Status, cd: wo.created_at, ud: wo.updated_at },
  ...{ df: wo.flag_delay ?? null, dr: wo.flag_delay_reason ?? null },
})

/** Everybody who was given work in the period, with what they have completed of it. */
function employees(call: Call, site: Site) {
  const orders = raised(call, site, call.query.from)
  return site.users.flatMap(({ id: user_id }) => {
    const given = orders.filter((wo) => parseStoredList(wo.Assigned).includes(user_id))
    const done = given.filter(({ Status }) => Status === 'COMPLETED')
    return given.length ? { employee: { user_id }, done, score: Math.round((100 * done.length) / given.length) } : []
  })
}

/** The time that was logged; without one, the time that it stood open. */
const minutesFor = (wo: GraphNode) =>
  60 * parseAmount(wo['Log Hour'] ?? wo['Breakdown Hours']) + parseAmount(wo['Log Minute']) ||
  (60 * (Date.parse(wo.completed_at ?? wo.updated_at) - Date.parse(wo.created_at))) / HOUR

const ranked =
  (sign: 1 | -1): Handler =>
  (call, site) => {
    const rows = employees(call, site).map(({ employee, score }) => ({ employee, score }))
    return success(rows.sort((one, other) => sign * (one.score - other.score)).slice(0, Number(call.query.per_page)))
  }

export const progressFigureRoutes: Routes = {
  'GET ppm/v3/workorder/stats/betweendates': (call, site) => {
    const groups = groupBy(asked(call, site), (wo) => wo.Status)
    return success(groups.map(([Status, all]) => ({ Status, count: all.length, workorders: all.map(shortRow) })))
  },
  'GET ppm/v3/workorder/statsbycategory/betweendates': (call, site) =>
    success(
      groupBy(asked(call, site), (wo) => `${wo.category_uuid} ${wo.Status}`).map(([, all]) => ({
        Category: categoryOf(all[0]!, site)?.Name ?? null,
        Status: all[0]!.Status,
        count: String(all.length),
      })),
    ),
  'GET ppm/v3/workorder/unassigned': (call, site) => {
    const isLeft = (wo: GraphNode) =>
      !isClosed(wo) && !parseStoredList(wo.Assigned).length && !parseStoredList(wo.AssignedTeam).length
    return success(asked(call, site).filter(isLeft).map(shortRow))
  },
  'GET ppm/v3/wo/ratio': (call, site) => {
    const orders = raised(call, site, call.query.from === 'ALL' ? '' : call.query.from)
    const names = ['OPEN', 'HOLD', 'COMPLETED', 'STARTED', 'CANCELLED']
    return success([Object.fromEntries(names.map((name) => [name, orders.filter((wo) => wo.Status === name).length]))])
  },
  'GET ppm/v3/wo/employee/complition/time': (call, site) =>
    success(
      employees(call, site).map(({ employee, done }) => {
        const minutes = Math.round(done.reduce((total, wo) => total + minutesFor(wo), 0))
        return { employee, hour: Math.floor(minutes / 60), minute: minutes % 60, wo: done.length }
      }),
    ),
  'GET ppm/v3/employee/performance/asc': ranked(1),
  'GET ppm/v3/employee/performance/desc': ranked(-1),
}
