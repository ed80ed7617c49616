import { success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { DAY, dayFromToday } from '../core/sample'
import { getSiteUuid } from './sites'

/** Knows lists of plain numbers, which is all that the picker writes. */
function fallsOn(cron: string): (date: Date) => boolean {
  const [, , dates, months, days] = cron.split(' ').map((field) => field !== '*' && field.split(',').map(Number))
  const has = (list: number[] | false | undefined, value: number) => !list || list.includes(value)
  return (date) => has(dates, date.getUTCDate()) && has(months, date.getUTCMonth() + 1) && has(days, date.getUTCDay())
}

const calendar: Handler = ({ query: { society_id, from = '', to = '', category_uuid, future_wo } }, { graph }) => {
  const wanted = { site_uuid: getSiteUuid(society_id), ...(category_uuid && { category_uuid }) }
  const placeOf = ({ asset_uuid }: AnyRecord) => {
    const asset = graph.get('ASSET', asset_uuid)
    return { a: asset?.Name, l: graph.get('LOCATION', asset?.location)?.Name }
  }
  const made = graph
    .findAll('WORKORDER', wanted)
    .filter((wo) => from <= wo['Due Date'] && wo['Due Date'] <= to)
    .map((wo) => {
      const pm = graph.get('PM', wo.pm_uuid)
      return { pm: pm ? { pm } : null, workorders: [{ ...wo, ...placeOf(wo) }] }
    })
  if (!future_wo) return success(made)

  const ahead: { date: Date; due: string }[] = []
  for (let time = Math.max(Date.parse(from), Date.parse(dayFromToday(1))); time <= Date.parse(to); time += DAY)
    ahead.push({ date: new Date(time), due: new Date(time).toISOString().slice(0, 10) })
  const pms = new Set(graph.findAll('PM', wanted))
  const coming = graph.findAll('SCHEDULE', { active: true }).flatMap(({ pm_uuid, cron }) => {
    const pm = graph.get('PM', pm_uuid)
    if (!pm || !pms.has(pm)) return []
    const [isDue, job] = [fallsOn(cron), { Name: pm.Name, Status: 'NOT-CREATED', ...placeOf(pm) }]
    const workorders = ahead.filter(({ date }) => isDue(date)).map(({ due }) => ({ ...job, 'Due Date': due }))
    return { pm: { pm }, workorders }
  })
  return success([...made, ...coming])
}

export const pmCalendarRoutes: Routes = { 'GET ppm/v3/callender/workorders': calendar }
