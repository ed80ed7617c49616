/*
 * Draws the electricity and water consumption charts, by default for one month and a range of days
 * to compare it with. Both chart methods hand `drawConsumption` a settings function, the input to
 * start with and a getter for the current input, and leave requesting and drawing to it. The
 * `_data` flags tell whether a chart was drawn, while the loading getters ask the host about the
 * same chart ids.
 */
import { IotService } from '@/admin/services/IotService'
import { today } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { drawConsumption, type SupplySettings, type UsageInput } from './consumption'
import { getDateBefore, MONTH_NAMES } from './periods'
import { Widgets } from './Widgets'

const [ELECTRICITY_CHART, WATER_CHART] = ['electricity__consumption__chart', 'water__consumption__chart']

const getElectricityChartSettings = (source: string | undefined, { asset }: UsageInput): SupplySettings => ({
  ...{ chartId: ELECTRICITY_CHART, requestReadings: IotService.getElectricityConsumptionChart, deviceId: asset },
  ...{
    measuredField: source === 'Dg' ? 'Dg Total Unit' : 'Total Unit',
    replyListKey: 'efficiency',
    timeKey: 'Start Time',
  },
  ...{ colour: 'lightgrey', unit: 'KVwh' },
})

const getWaterChartSettings = (): SupplySettings => ({
  ...{ chartId: WATER_CHART, requestReadings: IotService.getWaterConsumptionChart },
  ...{ measuredField: 'consumption', replyListKey: 'reading', timeKey: 'time' },
  ...{ colour: '#E6E6FA', unit: LANG.LITRES_AXIS, height: 250 },
})

/**
 * Positions 5 and 6 of a YYYY-MM-DD date hold the month, so a day in February gives "02", which is
 * also the form of the keys in `yearObj`.
 */
const createDefaultUsagePeriods = (): UsageInput => ({
  actual: { type: 'MONTH', val: getDateBefore(1).slice(5, 7) },
  compare: { start: getDateBefore(30, 'days'), end: today() },
})

export class ConsumptionWidgets extends Widgets {
  electricityUsageInput: UsageInput = { ...createDefaultUsagePeriods(), type: 'Grid' }
  waterUsageInput = createDefaultUsagePeriods()
  yearObj = Object.fromEntries(MONTH_NAMES.map((name, at) => [String(at + 1).padStart(2, '0'), name]))
  electricity__consumption_data?: boolean
  water__consumption_data?: boolean

  get electricity__consumption_loading(): boolean {
    return this.host.isPending(ELECTRICITY_CHART)
  }

  get water__consumption_loading(): boolean {
    return this.host.isPending(WATER_CHART)
  }

  async electricityConsumptionChart(firstInput = this.electricityUsageInput): Promise<void> {
    // The getter reads the field anew at every call, so an input object that replaces the current
    // one during loading is seen. The measured field depends on this current `type`, while the
    // device comes from the `input` passed in.
    const getCurrentInput = () => this.electricityUsageInput
    const getSupplySettings = (input: UsageInput) => getElectricityChartSettings(getCurrentInput().type, input)
    // Cleared before the wait, so a chart that fails or is not drawn leaves the flag false.
    this.electricity__consumption_data = false
    if (await drawConsumption(this.host, getSupplySettings, { firstInput, getCurrentInput }))
      this.electricity__consumption_data = true
  }

  async waterConsumptionChart(firstInput = this.waterUsageInput): Promise<void> {
    const getCurrentInput = () => this.waterUsageInput
    this.water__consumption_data = false
    if (await drawConsumption(this.host, getWaterChartSettings, { firstInput, getCurrentInput }))
      this.water__consumption_data = true
  }
}
