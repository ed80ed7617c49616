import { VantixService } from '@/admin/services/VantixService'
import { today } from '@/common/format/dates'
import { parseAmount, roundAmount, type Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { createSeriesChart } from './charts'
import { ChosenPeriod, type PeriodValue } from './ChosenPeriod'
import { requireDates, type NumberOrText } from './periods'
import { createUptimeChart, type UptimeObject, type Uptimes } from './uptimeChart'
import { Widgets } from './Widgets'

interface GeneratorUsage {
  asset_efficiency?: unknown
  fuel?: unknown
  asset_list?: { _ID?: NumberOrText }[]
}

interface Checklist extends Record<'_completed' | '_total' | '_completed_percent', Amount> {
  'Sequence No': string
  Name: string
  Type?: string | null
}

const UPTIME_CHART = 'critical_equipment_chart'

function createChecklistChart(checklists: Checklist[], date: string) {
  const createPendingTasksPoint = ({ _completed, _total, _completed_percent }: Checklist) => ({
    value: parseAmount(_total) - parseAmount(_completed),
    note: `${roundAmount(_completed_percent, 0)}% (${parseAmount(_completed)}/${parseAmount(_total)})`,
  })
  const createCompletedTasksPoint = ({ _completed }: Checklist) => ({ value: parseAmount(_completed) })
  return createSeriesChart({
    ...{ kind: 'bars', stacked: 'percent', legend: 'none', height: Math.max(300, 90 + checklists.length * 20) },
    ...{ categoryTitle: LANG.WORK_ORDER_NAMES_AXIS, valueTitle: LANG.DATA_IN_PERCENT },
    title: insertValues(LANG.CHECKLIST_TASKS_DUE_TILL, { date }),
    labels: checklists.map(({ 'Sequence No': no, Name, Type }) => `${no ?? '-'} | ${Name ?? '-'} (${Type ?? '-'}) `),
    series: [
      { name: LANG.STATUS_COMPLETED, colour: 'darkolivegreen', points: checklists.map(createCompletedTasksPoint) },
      { name: LANG.PENDING, colour: '#FFBF00', points: checklists.map(createPendingTasksPoint) },
    ],
  })
}

/** How well the equipment is maintained: its uptime, the efficiency of the generators, and completed checklists. */
export class UpkeepWidgets extends Widgets {
  critical_equipment__chart: Uptimes | [] = []
  critical_equipment_assets: UptimeObject[] = []
  criticalObj: UptimeObject = {}
  critical_equipment_loading = true
  dg_usage?: GeneratorUsage
  /** The generator to which the service's latest reply refers. */
  dgUsageAsset?: NumberOrText
  dg_usage_loading = true
  checklist_completion_chart: Checklist[] = []
  checklist_completion_loading = true
  date = { startdate: today() }

  /** The checklists of the work orders that were due by the first day of the chosen period. */
  readonly checklistCompletion = this.createWidget({
    chartId: 'checklist_completion_chart',
    prepare: (kind?: string, value?: PeriodValue): string => {
      const { previousDate } = this.host.getWidgets(ChosenPeriod).getdateWise(kind, value ?? this.date)
      requireDates(previousDate)
      Object.assign(this, { checklist_completion_chart: [], checklist_completion_loading: false })
      return previousDate
    },
    request: VantixService.getChecklistCompletionChart,
    handleReply: ({ data = [] }: ApiReply) => {
      const checklists = getRowsOrThrow<Checklist>(data).map((one) => ({
        ...one,
        completedPercent: one._completed_percent,
      }))
      return (this.checklist_completion_chart = checklists)
    },
    createChart: createChecklistChart,
  })

  /** The first call also loads the assets that the person can choose, and selects "All". */
  async criticalEquipmentStatus(kind?: string, value?: PeriodValue, selectedObject = this.criticalObj): Promise<void> {
    const dates = this.host.getWidgets(ChosenPeriod).getdateWise(kind, value)
    Object.assign(this, { critical_equipment__chart: [], critical_equipment_loading: false })
    if (!this.critical_equipment_assets.length) {
      const uptimeObjects = await this.getReplyOrThrow(UPTIME_CHART, VantixService.getAllUptimeObjs())
      if (!uptimeObjects) return
      selectedObject = this.criticalObj = { name: 'All', type: 'All' }
      this.critical_equipment_assets = [selectedObject, ...getRowsOrThrow<UptimeObject>(uptimeObjects.data ?? [])]
    }
    const request = VantixService.getCriticalEquipmentStatus(dates.previousDate, dates.currentDate, selectedObject)
    const reply = await this.getReplyOrThrow<Uptimes>(UPTIME_CHART, request)
    if (!reply) return
    this.critical_equipment__chart = reply.data ?? []
    this.drawChart(UPTIME_CHART, createUptimeChart(reply.data ?? {}, selectedObject, dates))
  }

  /** Without an `asset`, the reply contains a list of the generators. Then the figures of the first one are loaded. */
  async dgUsageStatus(kind?: string, value?: PeriodValue, asset?: NumberOrText): Promise<void> {
    const { previousDate, currentDate } = this.host.getWidgets(ChosenPeriod).getdateWise(kind, value)
    this.dg_usage_loading = false
    const request = VantixService.getDgUsageStatusChart(previousDate, currentDate, asset)
    const reply = await this.getReplyOrThrow<GeneratorUsage>('dg_usage', request).catch((error: unknown) => {
      this.dg_usage = {}
      throw error
    })
    if (!reply) return
    const { asset_efficiency, fuel, asset_list } = reply.data ?? {}
    this.dg_usage = reply.data ? { asset_efficiency, fuel, asset_list: asset_list ?? this.dg_usage?.asset_list } : {}
    this.dgUsageAsset = (reply.metadata?.params as { asset_id?: NumberOrText } | undefined)?.asset_id
    const firstAssetId = asset_list?.[0]?._ID
    if (!asset && firstAssetId) await this.dgUsageStatus(kind, value, firstAssetId)
  }
}
