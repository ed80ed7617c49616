// Data for the home's widgets about uptime, generators and checklists, computed from work orders and the run-time book.
import { roundAmount, sumAmounts } from '@/common/format/money'
import { success, type Call, type Routes, type Site } from '../core/route'
import { toLocalDay, pastDays } from '../core/sampleHelpers'
import { getEfficiency, getRuns } from '../logs/runs'
import type { GraphNode } from '../maintenance/graph'
import { getSiteAssets } from './assetFigures'
import { findOrdersRaised } from './workOrderFigures'

const getTrackedAssets = (call: Call, site: Site) =>
  getSiteAssets(call, site).filter(({ _track_uptime }) => _track_uptime)

/** All hours of a breakdown count for the day on which it was reported. */
function createUptimeRow(asset: GraphNode, dayOrders: GraphNode[], { graph }: Site) {
  const breakdowns = dayOrders.filter(({ breakdown, asset_uuid }) => breakdown && asset_uuid === asset.uuid)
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
    const assets = getTrackedAssets(call, site)
    const categories = new Set(assets.flatMap(({ Category }) => site.graph.get('CATEGORY', Category) ?? []))
    return success(
      [...assets, ...categories].map(({ Name, _LABELS, uuid }) => ({ name: Name, type: _LABELS[0], uuid })),
    )
  },
  'GET ppm/v3/equipmentstatus': (call, site) => {
    const { from, to, asset_uuid, category_uuid } = call.query
    const requestedUuid = asset_uuid ?? category_uuid
    const assets = getTrackedAssets(call, site).filter(
      ({ uuid, Category }) => !requestedUuid || [uuid, Category].includes(requestedUuid),
    )
    const getUptimeEntries = (date: string) =>
      assets.map((one) => [one.uuid, createUptimeRow(one, findOrdersRaised(call, site, date, date), site)])
    return success(
      Object.fromEntries(pastDays(from, to).map((date) => [date, Object.fromEntries(getUptimeEntries(date))])),
    )
  },
  'GET ppm/v3/dgefficiencystock': (call, site) => {
    const { from, to, asset_id } = call.query
    const metadata = { params: { from, to, asset_id } }
    const generators = getSiteAssets(call, site).filter(({ _ID }) => getRuns(site, _ID).length)
    if (!asset_id) return { ...success({ asset_list: generators.map(({ _ID, Name }) => ({ _ID, Name })) }), metadata }
    const days = pastDays(from, to)
    const runs = getRuns(site, asset_id).filter((run) => days.includes(toLocalDay(Number(run['Start Time']))))
    const summary = getEfficiency(runs)
    return { ...success({ asset_efficiency: summary, fuel: { consumed: summary?.consumed ?? 0 } }), metadata }
  },
  'GET ppm/v3/workordercompletion': (call, site) => {
    const isDue = (wo: GraphNode) =>
      !['COMPLETED', 'CANCELLED'].includes(wo.Status) && wo['Due Date'] <= call.query.date
    const toChecklistRow = ({ uuid, Name, Type, 'Sequence No': number }: GraphNode) => {
      const steps = site.graph.findAll('INSTRUCTION', { ref_uuid: uuid })
      const [_total, _completed] = [steps.length, steps.filter(({ result }) => result !== '').length]
      const _completed_percent = (_completed / _total) * 100
      return _total ? { 'Sequence No': number, Name, Type, _completed, _total, _completed_percent } : []
    }
    return success(findOrdersRaised(call, site).filter(isDue).flatMap(toChecklistRow))
  },
}
