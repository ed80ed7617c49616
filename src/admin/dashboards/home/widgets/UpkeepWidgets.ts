import { VantixService } from '@/admin/services/VantixService'
import { today } from '@/common/format/dates'
import { parseAmount, roundAmount, type Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { series } from './charts'
import { ChosenPeriod, type PeriodValue } from './ChosenPeriod'
import { needDates, type Count } from './periods'
import { uptimeChart, type UptimeObject, type Uptimes } from './uptimeChart'
import { Widgets } from './Widgets'

interface GeneratorUsage {
  asset_efficiency?: unknown
  fuel?: unknown
  asset_list?: { _ID?: Count }[]
}

interface Checklist extends Record<'_completed' | '_total' | '_completed_percent', Amount> {
  'Sequence No': string
  Name: string
  Type?: string | null
}

const UPTIME = 'critical_equipment_chart'

function checklistChart(orders: Checklist[], date: string) {
  const pending = ({ _completed, _total, _completed_percent }: Checklist) => ({
    value: parseAmount(_total) - parseAmount(_completed),
    note: `${roundAmount(_completed_percent, 0)}% (${parseAmount(_completed)}/${parseAmount(_total)})`,
  })
  const completed = ({ _completed }: Checklist) => ({ value: parseAmount(_completed) })
  return series({
    ...{ kind: 'bars', stacked: 'percent', legend: 'none', height: Math.max(300, 90 + orders.length * 20) },
    ...{ categoryTitle: LANG.WORK_ORDER_NAMES_AXIS, valueTitle: LANG.DATA_IN_PERCENT },
    title: fill(LANG.CHECKLIST_TASKS_DUE_TILL, { date }),
    labels: orders.map(({ 'Sequence No': no, Name, Type }) => `${no ?? '-'} | ${Name ?? '-'} (${Type ?? '-'}) `),
    series: [
      { name: LANG.STATUS_COMPLETED, colour: 'darkolivegreen', points: orders.map(completed) },
      { name: LANG.PENDING, colour: '#FFBF00', points: orders.map(pending) },
    ],
  })
}

/** How well the plant is kept running: uptime, the generators' yield, and checklists. */
export class UpkeepWidgets extends Widgets {
  critical_equipment__chart: Uptimes | [] = []
  critical_equipment_assets: UptimeObject[] = []
  criticalObj: UptimeObject = {}
  critical_equipment_loading = true
  dg_usage?: GeneratorUsage
  /** The generator that the service has answered for. */
  dgUsageAsset?: Count
  dg_usage_loading = true
  checklist_completion_chart: Checklist[] = []
  checklist_completion_loading = true
  date = { startdate: today() }

  /** The work orders that are due until the period's first day. */
  readonly checklistCompletion = this.widget({
    id: 'checklist_completion_chart',
    period: (kind?: string, value?: PeriodValue): string => {
      const { previousDate } = this.host.family(ChosenPeriod).getdateWise(kind, value ?? this.date)
      needDates(previousDate)
      Object.assign(this, { checklist_completion_chart: [], checklist_completion_loading: false })
      return previousDate
    },
    request: VantixService.getChecklistCompletionChart,
    rows: ({ data = [] }: ApiReply) => {
      const orders = getRowsOrThrow<Checklist>(data).map((one) => ({
        ...one,
        completedPercent: one._completed_percent,
      }))
      return (this.checklist_completion_chart = orders)
    },
    chart: checklistChart,
  })

  /** The first call loads what can be chosen, and shows "All". */
  async criticalEquipmentStatus(kind?: string, value?: PeriodValue, chosen = this.criticalObj): Promise<void> {
    const dates = this.host.family(ChosenPeriod).getdateWise(kind, value)
    Object.assign(this, { critical_equipment__chart: [], critical_equipment_loading: false })
    if (!this.critical_equipment_assets.length) {
      const objects = await this.fetch(UPTIME, VantixService.getAllUptimeObjs())
      if (!objects) return
      chosen = this.criticalObj = { name: 'All', type: 'All' }
      this.critical_equipment_assets = [chosen, ...getRowsOrThrow<UptimeObject>(objects.data ?? [])]
    }
    const request = VantixService.getCriticalEquipmentStatus(dates.previousDate, dates.currentDate, chosen)
    const reply = await this.fetch<Uptimes>(UPTIME, request)
    if (!reply) return
    this.critical_equipment__chart = reply.data ?? []
    this.draw(UPTIME, uptimeChart(reply.data ?? {}, chosen, dates))
  }

  /** Without a generator, the reply lists them, and the first is asked for. */
  async dgUsageStatus(kind?: string, value?: PeriodValue, asset?: Count): Promise<void> {
    const { previousDate, currentDate } = this.host.family(ChosenPeriod).getdateWise(kind, value)
    this.dg_usage_loading = false
    const request = VantixService.getDgUsageStatusChart(previousDate, currentDate, asset)
    const reply = await this.fetch<GeneratorUsage>('dg_usage', request).catch((error: unknown) => {
      this.dg_usage = {}
      throw error
    })
    if (!reply) return
    const { asset_efficiency, fuel, asset_list } = reply.data ?? {}
    this.dg_usage = reply.data ? { asset_efficiency, fuel, asset_list: asset_list ?? this.dg_usage?.asset_list } : {}
    this.dgUsageAsset = (reply.metadata?.params as { asset_id?: Count } | undefined)?.asset_id
    const first = asset_list?.[0]?._ID
    if (!asset && first) await this.dgUsageStatus(kind, value, first)
  }
}
