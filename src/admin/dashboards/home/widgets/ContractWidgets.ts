/*
 * Turns compliance scores into a gauge, and maintenance contracts into a timeline plus a bar that
 * counts them by status. The gauge goes through `createWidget`, where the result of `handleReply`
 * becomes the value that `createChart` draws. The contracts take one request in
 * `amcApplianceChart`, whose reply feeds both charts, with grouping, colours and period from
 * `_amcTimelineInput`. `start` itself loads just the contract categories.
 */
import { VantixService } from '@/admin/services/VantixService'
import { getYMD } from '@/common/format/calendarDays'
import type { Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { createGauge, createSeriesChart, createTimeline } from './charts'
import { createGaugeBands, GREEN, getPercentage, RED, YELLOW } from './chartHelpers'
import type { NamedRecord } from './LookUps'
import { getDateBefore } from './periods'
import { Widgets } from './Widgets'

interface Compliances {
  summary?: { score?: Amount; total?: Amount; percentage?: number }
}

type Contract = Partial<Record<'Name' | 'Type' | 'Category' | 'Asset' | 'Vendor' | 'Status' | 'From' | 'To', string>>

type TimelineInput = ReturnType<typeof createTimelineInput>

const [TIMELINE_CHART, STATUS_CHART] = ['ppm_amc_timeline', 'ppm_amc_status']

const GROUP_FIELDS = new Map<string, keyof Contract>([
  ['ASSET', 'Asset'],
  ['VENDOR', 'Vendor'],
  ['CATEGORY', 'Category'],
])

/**
 * A negative count reaches into the future, so the period runs from two years ago to three years
 * ahead. `types` comes from the keys of `GROUP_FIELDS`, which keeps the offered groupings and the
 * lookup of their fields in step.
 */
const createTimelineInput = () => ({
  from: getDateBefore(2, 'years'),
  to: getDateBefore(-3, 'years'),
  types: [...GROUP_FIELDS.keys()],
  type: 'ASSET',
  s_colors: { ACTIVE: 'GREEN', OPEN: 'ORANGE', EXPIRED: 'RED', CANCELLED: 'GREY' } as Record<string, string>,
  s_color_def: 'ORANGE',
  category: '',
})

/**
 * An unknown grouping or an empty field puts the contract in the row `LANG.NA`, and a status
 * without its own colour gets `s_color_def`. `join` turns missing parts into nothing: the name
 * "Lift" and type "Full" without a category give "Lift | Full".
 */
function createContractTimelineSpan(contract: Contract, { type, s_colors, s_color_def }: TimelineInput) {
  const { Name, Type, Category, Status = '', From, To } = contract
  const groupField = GROUP_FIELDS.get(type)
  return {
    row: (groupField && contract[groupField]) || LANG.NA,
    label: [Name, Type && ` | ${Type}`, Category && ` ❄ ${Category}`].join(''),
    colour: s_colors[Status] ?? s_color_def,
    from: getYMD(From),
    to: getYMD(To),
  }
}

/** The legend of this chart also explains the colours of the timeline. */
const createStatusBar = (contracts: Contract[], { s_colors }: TimelineInput) =>
  createSeriesChart({
    ...{ kind: 'bars', stacked: 'sum', height: 84, labels: [LANG.CONTRACTS], max: contracts.length || undefined },
    series: Object.entries(s_colors).map(([name, colour]) => ({
      name,
      colour,
      points: [{ value: contracts.filter(({ Status }) => Status === name).length }],
    })),
  })

/** Charts of compliance items and maintenance contracts, which must be renewed regularly. */
export class ContractWidgets extends Widgets {
  compliances_chart: Compliances = {}
  compliances_chart_loading = true
  amc_appliance_chart: object = {}
  amc_appliance_chart_loading = true
  _amcTimelineInput = createTimelineInput()
  allContractCategories: NamedRecord[] = []

  readonly compliancesChart = this.createWidget({
    chartId: 'CompliancesChart',
    // `finally` ends the loading state after a failure too, and passes the reply or the error on.
    request: () => VantixService.getCompliancesChart().finally(() => (this.compliances_chart_loading = false)),
    // The calculated percentage comes last in the spread, so it replaces one that the service may
    // have sent.
    handleReply: ({ data }: ApiReply<Compliances>) => {
      const percentage = Math.round(getPercentage(data?.summary?.score, data?.summary?.total))
      this.compliances_chart = { ...data, summary: { ...data?.summary, percentage } }
      return percentage
    },
    createChart: (value) =>
      createGauge({
        ...{ title: LANG.OVERALL_COMPLIANCE_SCORE, label: LANG.TODAY, value },
        bands: createGaugeBands([25, RED], [75, YELLOW], [100, GREEN]),
      }),
  })

  override start(): void {
    this.loadInBackground(this.getAllContractCategories())
  }

  async getAllContractCategories(): Promise<void> {
    // A filled list is kept, while an empty one is requested again at the next call.
    if (this.allContractCategories.length) return
    const rows = await this.host.getListOrThrow<NamedRecord>(
      'allContractCategories',
      VantixService.getAllContractCategories(),
    )
    if (rows) this.allContractCategories = rows
  }

  async amcApplianceChart(): Promise<void> {
    // Holding on to one input object keeps the request and the drawing on the same settings if the
    // field is replaced during the wait.
    const input = this._amcTimelineInput
    const [from, to] = [getYMD(input.from), getYMD(input.to)]
    this.amc_appliance_chart_loading = false
    const reply = await this.getReplyOrThrow<object>(
      TIMELINE_CHART,
      VantixService.getAmcBetweenDates(from, to, input.category),
    )
    if (!reply) return
    this.amc_appliance_chart = reply.data ?? {}
    if (reply.data) {
      const contracts = getRowsOrThrow<Contract>(reply.data)
      this.drawChart(
        TIMELINE_CHART,
        createTimeline({ spans: contracts.map((contract) => createContractTimelineSpan(contract, input)) }),
      )
      this.drawChart(STATUS_CHART, createStatusBar(contracts, input))
    } else {
      // One span over the whole requested period carries the message, and the status chart is
      // removed because there are no contracts to count. An empty list does not come here, as an
      // empty array is truthy.
      this.drawChart(
        TIMELINE_CHART,
        createTimeline({ spans: [{ row: LANG.TIMELINE_NO_ROW, label: LANG.TIMELINE_NO_DATA, from, to }] }),
      )
      this.host.charts.delete(STATUS_CHART)
    }
  }
}
