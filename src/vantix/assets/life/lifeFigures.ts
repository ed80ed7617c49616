import { formatDate } from '@/common/format/dates'
import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { hasValue } from '@/vantix/forms/fieldValues'
import type { WorkAnalysis } from '@/vantix/records/asset'
import type { Depreciation } from './depreciation'
import { METHOD_CHOICES } from './parameterForm'

export type Figure = [label: string, text: string | number | undefined, note?: string]

const createNumberFormatter = (decimals: number) => (value: Amount) =>
  hasValue(value) ? formatMoney(value, { decimals }) : ''
const [formatWhole, formatOneDecimal, formatTwoDecimals] = [
  createNumberFormatter(0),
  createNumberFormatter(1),
  createNumberFormatter(2),
]

export function getDepreciationFigures(depreciation: Depreciation): Figure[] {
  const cost = parseAmount(depreciation['Purchase Cost'])
  const formatWithPercentage = (value?: number) =>
    cost && hasValue(value) ? `${formatOneDecimal(value)} (${formatWhole((parseAmount(value) * 100) / cost)} %)` : ''
  return [
    [LANG.PURCHASE_COST, formatTwoDecimals(depreciation['Purchase Cost'])],
    [LANG.INSTALLATION_DATE, formatDate(depreciation['Installation Date'], 'dd MMM yy')],
    [LANG.SALVAGE_VALUE, formatTwoDecimals(depreciation['Salvage Value'])],
    [LANG.LIFE, depreciation.Life, LANG.IN_YEARS],
    [LANG.MAINTENANCE_PER_HOUR, formatTwoDecimals(depreciation['Maintenance per hr Cost'])],
    [LANG.DEPRECIATION_METHOD, METHOD_CHOICES.find(({ value }) => value === depreciation.DepreciationMethod)?.label],
    [LANG.TOTAL_DEPRECIABLE_COST, formatOneDecimal(depreciation['Total Depreciable Cost'])],
    [LANG.DEPRECIATION_RATE, formatOneDecimal(depreciation['Depreciation Rate']).replace(/.$/, '$& %')],
    [LANG.ANNUAL_DEPRECIATION, formatOneDecimal(depreciation['Annual Depreciation Amount'])],
    [LANG.MONTHLY_DEPRECIATION, formatOneDecimal(depreciation['Monthly Depreciation Amount'])],
    [LANG.CURRENT_DEPRECIATED_VALUE, formatWithPercentage(depreciation['Current Date Depreciated'])],
    [LANG.CURRENT_BOOK_VALUE, formatWithPercentage(depreciation['Current Date Value'])],
  ]
}

export function getMaintenanceFigures(work: WorkAnalysis, costPerHour: Amount): Figure[] {
  const maintenanceCost = parseAmount(work.total_log_time) * parseAmount(costPerHour)
  const { bc: businessCost, lc: labourCost } = work
  const breakdownCost = sumAmounts([businessCost, labourCost])
  return [
    [LANG.TOTAL_WO_CREATED, formatWhole(parseAmount(work.total_wos))],
    [LANG.TOTAL_MAINTENANCE_HOURS, formatOneDecimal(parseAmount(work.total_log_time))],
    // This is always 0, because the service doesn't add up the costs of parts.
    [LANG.MAINTENANCE_PART_COST, formatWhole(0), LANG.MAINTENANCE_PART_COST_NOTE],
    [LANG.MAINTENANCE_COST, formatWhole(maintenanceCost), LANG.MAINTENANCE_COST_NOTE],
    [LANG.TOTAL_BREAKDOWN_CREATED, formatWhole(parseAmount(work.total_brks))],
    [LANG.BREAKDOWN_COST, formatWhole(breakdownCost), LANG.BREAKDOWN_COST_NOTE],
    [LANG.TOTAL_BREAKDOWN_HOURS, formatWhole(parseAmount(work.brks_total_log_time))],
    [LANG.TOTAL_COST, formatWhole(sumAmounts([maintenanceCost, breakdownCost]))],
  ]
}
