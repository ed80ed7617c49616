import { success, type Handler, type AnyRecord, type Routes } from '../core/route'
import { DAY, dayFromToday } from '../core/sampleHelpers'
import { getSiteUuid } from './sites'

/** Supports only lists of plain numbers, because the schedule picker writes nothing else. */
function createCronTest(cron: string): (date: Date) => boolean {
  const [, , dates, months, days] = cron.split(' ').map((field) => field !== '*' && field.split(',').map(Number))
  const allows = (list: number[] | false | undefined, value: number) => !list || list.includes(value)
  return (date) =>
    allows(dates, date.getUTCDate()) && allows(months, date.getUTCMonth() + 1) && allows(days, date.getUTCDay())
}

const listCalendar: Handler = ({ query: { society_id, from = '', to = '', category_uuid, future_wo } }, { graph }) => {
  const filter = { site_uuid: getSiteUuid(society_id), ...(category_uuid && { category_uuid }) }
  const getPlace = ({ asset_uuid }: AnyRecord) => {
    const asset = graph.get('ASSET', asset_uuid)
    return { a: asset?.Name, l: graph.get('LOCATION', asset?.location)?.Name }
  }
  const existingOrders = graph
    .findAll('WORKORDER', filter)
    .filter((wo) => from <= wo['Due Date'] && wo['Due Date'] <= to)
    .map((wo) => {
      const pm = graph.get('PM', wo.pm_uuid)
      return { pm: pm ? { pm } : null, workorders: [{ ...wo, ...getPlace(wo) }] }
    })
  if (!future_wo) return success(existingOrders)

  const futureDays: { date: Date; due: string }[] = []
  for (let time = Math.max(Date.parse(from), Date.parse(dayFromToday(1))); time <= Date.parse(to); time += DAY)
    futureDays.push({ date: new Date(time), due: new Date(time).toISOString().slice(0, 10) })
  const pms = new Set(graph.findAll('PM', filter))
  const plannedOrders = graph.findAll('SCHEDULE', { active: true }).flatMap(({ pm_uuid, cron }) => {
    const pm = graph.get('PM', pm_uuid)
    if (!pm || !pms.has(pm)) return []
    const [isDue, commonFields] = [createCronTest(cron), { Name: pm.Name, Status: 'NOT-CREATED', ...getPlace(pm) }]
    const workorders = futureDays
      .filter(({ date }) => isDue(date))
      .map(({ due }) => ({ ...commonFields, 'Due Date': due }))
    return { pm: { pm }, workorders }
  })
  return success([...existingOrders, ...plannedOrders])
}

export const pmCalendarRoutes: Routes = { 'GET ppm/v3/callender/workorders': listCalendar }
