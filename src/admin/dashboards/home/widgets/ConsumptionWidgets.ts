import { IotService } from '@/admin/services/IotService'
import { today } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { drawConsumption, type Supply, type UsageInput } from './consumption'
import { ago, MONTHS } from './periods'
import { Widgets } from './Widgets'

const [ELECTRICITY, WATER] = ['electricity__consumption__chart', 'water__consumption__chart']

const electricity = (source: string | undefined, { asset }: UsageInput): Supply => ({
  ...{ id: ELECTRICITY, request: IotService.getElectricityConsumptionChart, device: asset },
  ...{ field: source === 'Dg' ? 'Dg Total Unit' : 'Total Unit', list: 'efficiency', key: 'Start Time' },
  ...{ colour: 'lightgrey', unit: 'KVwh' },
})

const water = (): Supply => ({
  ...{ id: WATER, request: IotService.getWaterConsumptionChart },
  ...{ field: 'consumption', list: 'reading', key: 'time' },
  ...{ colour: '#E6E6FA', unit: LANG.LITRES_AXIS, height: 250 },
})

const lastMonth = (): UsageInput => ({
  actual: { type: 'MONTH', val: ago(1).slice(5, 7) },
  compare: { start: ago(30, 'days'), end: today() },
})

/** What the site uses of electricity, from the grid or the generator, and of water. */
export class ConsumptionWidgets extends Widgets {
  electricityUsageInput: UsageInput = { ...lastMonth(), type: 'Grid' }
  waterUsageInput = lastMonth()
  yearObj = Object.fromEntries(MONTHS.map((name, at) => [String(at + 1).padStart(2, '0'), name]))
  electricity__consumption_data?: boolean
  water__consumption_data?: boolean

  get electricity__consumption_loading(): boolean {
    return this.host.isPending(ELECTRICITY)
  }

  get water__consumption_loading(): boolean {
    return this.host.isPending(WATER)
  }

  async electricityConsumptionChart(given = this.electricityUsageInput): Promise<void> {
    const current = () => this.electricityUsageInput
    const supply = (input: UsageInput) => electricity(current().type, input)
    this.electricity__consumption_data = false
    if (await drawConsumption(this.host, supply, { given, current })) this.electricity__consumption_data = true
  }

  async waterConsumptionChart(given = this.waterUsageInput): Promise<void> {
    const current = () => this.waterUsageInput
    this.water__consumption_data = false
    if (await drawConsumption(this.host, water, { given, current })) this.water__consumption_data = true
  }
}
