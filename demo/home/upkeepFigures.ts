// What the home's widgets ask about uptime, generators and checklists, from the work orders and the run-time book.
import { roundAmount, sumAmounts } from '@/common/format/money'
import { success, type Call, type Routes, type Site } from '../core/route'
import { toLocalDay, pastDays } from '../core/sample'
import { efficiencyOf, runsOf } from '../logs/runs'
import type { GraphNode } from '../maintenance/graph'
import { assetsOf } from './assetFigures'
import { raised } from './workOrderFigures'

const tracked = (call: Call, site: Site) => assetsOf(call, site).filter(({ _track_uptime }) => _track_uptime)

/** A breakdown's hours count on the day on which it was reported. */
function uptimeOf(asset: GraphNode, ordersOfDay: GraphNode[], { graph }: Site) {
  const breakdowns = ordersOfDay.filter(({ breakdown, asset_uuid }) => breakdown && asset_uuid === asset.uuid)
  const hours = Math.min(24, sumAmounts(breakdowns.map((wo) => wo['Breakdown Hours'])))
  return {
    ...{ asset_name: asset.Name, location: graph.get('LOCATION', asset.location)?.Name ?? null, no_days: 1 },
    ...{
      uptime_per: roundAmount(((24 - hours) / 24) * 100, 1),
      working_hours: 24 - hours,
      breakdown_hours: String(hours),
    },
    breakdown_closed: breakdowns.filter(({ Status }) => Status === 'COMPLETED').length,
  }
}

export const upkeepFigureRoutes: Routes = {
  'GET ppm/v3/uptime/assetcategory': (call, site) => {
    const assets = tracked(call, site)
    const categories = new Set(assets.flatMap(({ Category }) => site.graph.get('CATEGORY', Category) ?? []))
    return success(
      [...assets, ...categories].map(({ Name, _LABELS, uuid }) => ({ name: Name, type: _LABELS[0], uuid })),
    )
  },
  'GET ppm/v3/equipmentstatus': (call, site) => {
    const { from, to, asset_uuid, category_uuid } = call.query
    const asked = asset_uuid ?? category_uuid
    const assets = tracked(call, site).filter(({ uuid, Category }) => !asked || [uuid, Category].includes(asked))
    const on = (date: string) => assets.map((one) => [one.uuid, uptimeOf(one, raised(call, site, date, date), site)])
    return success(Object.fromEntries(pastDays(from, to).map((date) => [date, Object.fromEntries(on(date))])))
  },
  'GET ppm/v3/dgefficiencystock': (call, site) => {
    const { from, to, asset_id } = call.query
    const metadata = { params: { from, to, asset_id } }
    const generators = assetsOf(call, site).filter(({ _ID }) => runsOf(site, _ID).length)
    if (!asset_id) return { ...success({ asset_list: generators.map(({ _ID, Name }) => ({ _ID, Name })) }), metadata }
    const days = pastDays(from, to)
    const runs = runsOf(site, asset_id).filter((run) => days.includes(toLocalDay(Number(run['Start Time']))))
    const summary = efficiencyOf(runs)
    return { ...success({ asset_efficiency: summary, fuel: { consumed: summary?.consumed ?? 0 } }), metadata }
  },
  'GET ppm/v3/workordercompletion': (call, site) => {
    const isDue = (wo: GraphNode) =>
      !['COMPLETED', 'CANCELLED'].includes(wo.Status) && wo['Due Date'] <= call.query.date
    const rowsOf = ({ uuid, Name, Type, 'Sequence No': number }: GraphNode) => {
      const steps = site.graph.findAll('INSTRUCTION', { ref_uuid: uuid })
      const [_total, _completed] = [steps.length, steps.filter(({ result }) => result !== '').length]
      const _completed_percent = (_completed / _total) * 100
      return _total ? { 'Sequence No': number, Name, Type, _completed, _total, _completed_percent } : []
    }
    return success(raised(call, site).filter(isDue).flatMap(rowsOf))
  },
}
