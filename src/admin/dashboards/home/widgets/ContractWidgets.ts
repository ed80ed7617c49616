import { VantixService } from '@/admin/services/VantixService'
import { getYMD } from '@/common/format/calendarDays'
import type { Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { gauge, series, timeline } from './charts'
import { bands, GREEN, percentOf, RED, YELLOW } from './figures'
import type { Named } from './LookUps'
import { ago } from './periods'
import { Widgets } from './Widgets'

interface Compliances {
  summary?: { score?: Amount; total?: Amount; percentage?: number }
}

type Contract = Partial<Record<'Name' | 'Type' | 'Category' | 'Asset' | 'Vendor' | 'Status' | 'From' | 'To', string>>

type TimelineInput = ReturnType<typeof firstInput>

const [TIMELINE, STATUS_BAR] = ['ppm_amc_timeline', 'ppm_amc_status']

const GROUPINGS = new Map<string, keyof Contract>([
  ['ASSET', 'Asset'],
  ['VENDOR', 'Vendor'],
  ['CATEGORY', 'Category'],
])

const firstInput = () => ({
  from: ago(2, 'years'),
  to: ago(-3, 'years'),
  types: [...GROUPINGS.keys()],
  type: 'ASSET',
  s_colors: { ACTIVE: 'GREEN', OPEN: 'ORANGE', EXPIRED: 'RED', CANCELLED: 'GREY' } as Record<string, string>,
  s_color_def: 'ORANGE',
  category: '',
})

function spanOf(contract: Contract, { type, s_colors, s_color_def }: TimelineInput) {
  const { Name, Type, Category, Status = '', From, To } = contract
  const grouping = GROUPINGS.get(type)
  return {
    row: (grouping && contract[grouping]) || LANG.NA,
    label: [Name, Type && ` | ${Type}`, Category && ` ❄ ${Category}`].join(''),
    colour: s_colors[Status] ?? s_color_def,
    from: getYMD(From),
    to: getYMD(To),
  }
}

/** Its legend is also the key to the timeline's colours. */
const statusBar = (contracts: Contract[], { s_colors }: TimelineInput) =>
  series({
    ...{ kind: 'bars', stacked: 'sum', height: 84, labels: [LANG.CONTRACTS], max: contracts.length || undefined },
    series: Object.entries(s_colors).map(([name, colour]) => ({
      name,
      colour,
      points: [{ value: contracts.filter(({ Status }) => Status === name).length }],
    })),
  })

/** What falls due and is renewed: compliance items and maintenance contracts. */
export class ContractWidgets extends Widgets {
  compliances_chart: Compliances = {}
  compliances_chart_loading = true
  amc_appliance_chart: object = {}
  amc_appliance_chart_loading = true
  _amcTimelineInput = firstInput()
  allContractCategories: Named[] = []

  readonly compliancesChart = this.widget({
    id: 'CompliancesChart',
    request: () => VantixService.getCompliancesChart().finally(() => (this.compliances_chart_loading = false)),
    rows: ({ data }: ApiReply<Compliances>) => {
      const percentage = Math.round(percentOf(data?.summary?.score, data?.summary?.total))
      this.compliances_chart = { ...data, summary: { ...data?.summary, percentage } }
      return percentage
    },
    chart: (value) =>
      gauge({
        ...{ title: LANG.OVERALL_COMPLIANCE_SCORE, label: LANG.TODAY, value },
        bands: bands([25, RED], [75, YELLOW], [100, GREEN]),
      }),
  })

  override start(): void {
    this.unasked(this.getAllContractCategories())
  }

  async getAllContractCategories(): Promise<void> {
    if (this.allContractCategories.length) return
    const rows = await this.host.fetchRows<Named>('allContractCategories', VantixService.getAllContractCategories())
    if (rows) this.allContractCategories = rows
  }

  async amcApplianceChart(): Promise<void> {
    const input = this._amcTimelineInput
    const [from, to] = [getYMD(input.from), getYMD(input.to)]
    this.amc_appliance_chart_loading = false
    const reply = await this.fetch<object>(TIMELINE, VantixService.getAmcBetweenDates(from, to, input.category))
    if (!reply) return
    this.amc_appliance_chart = reply.data ?? {}
    if (reply.data) {
      const contracts = getRowsOrThrow<Contract>(reply.data)
      this.draw(TIMELINE, timeline({ spans: contracts.map((contract) => spanOf(contract, input)) }))
      this.draw(STATUS_BAR, statusBar(contracts, input))
    } else {
      this.draw(TIMELINE, timeline({ spans: [{ row: LANG.TIMELINE_NO_ROW, label: LANG.TIMELINE_NO_DATA, from, to }] }))
      this.host.charts.delete(STATUS_BAR)
    }
  }
}
