import { formatDate } from '@/common/format/dates'
import { parseAmount, formatMoney, sumAmounts, type Amount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { hasValue } from '@/vantix/forms/fieldValues'
import type { WorkAnalysis } from '@/vantix/records/asset'
import type { Depreciation } from './depreciation'
import { METHOD_CHOICES } from './parameterForm'

export type Figure = [label: string, text: string | number | undefined, note?: string]

const withDecimals = (decimals: number) => (value: Amount) => (hasValue(value) ? formatMoney(value, { decimals }) : '')
const [whole, tenths, exact] = [withDecimals(0), withDecimals(1), withDecimals(2)]

export function depreciationFigures(of: Depreciation): Figure[] {
  const cost = parseAmount(of['Purchase Cost'])
  const withShare = (value?: number) =>
    cost && hasValue(value) ? `${tenths(value)} (${whole((parseAmount(value) * 100) / cost)} %)` : ''
  return [
    [LANG.PURCHASE_COST, exact(of['Purchase Cost'])],
    [LANG.INSTALLATION_DATE, formatDate(of['Installation Date'], 'dd MMM yy')],
    [LANG.SALVAGE_VALUE, exact(of['Salvage Value'])],
    [LANG.LIFE, of.Life, LANG.IN_YEARS],
    [LANG.MAINTENANCE_PER_HOUR, exact(of['Maintenance per hr Cost'])],
    [LANG.DEPRECIATION_METHOD, METHOD_CHOICES.find(({ value }) => value === of.DepreciationMethod)?.label],
    [LANG.TOTAL_DEPRECIABLE_COST, tenths(of['Total Depreciable Cost'])],
    [LANG.DEPRECIATION_RATE, tenths(of['Depreciation Rate']).replace(/.$/, '$& %')],
    [LANG.ANNUAL_DEPRECIATION, tenths(of['Annual Depreciation Amount'])],
    [LANG.MONTHLY_DEPRECIATION, tenths(of['Monthly Depreciation Amount'])],
    [LANG.CURRENT_DEPRECIATED_VALUE, withShare(of['Current Date Depreciated'])],
    [LANG.CURRENT_BOOK_VALUE, withShare(of['Current Date Value'])],
  ]
}

export function workFigures(work: WorkAnalysis, costPerHour: Amount): Figure[] {
  const maintenance = parseAmount(work.total_log_time) * parseAmount(costPerHour)
  const breakdowns = sumAmounts([work.bc, work.lc])
  return [
    [LANG.TOTAL_WO_CREATED, whole(parseAmount(work.total_wos))],
    [LANG.TOTAL_MAINTENANCE_HOURS, tenths(parseAmount(work.total_log_time))],
    // Always 0, since the service does not add up the cost of parts.
    [LANG.MAINTENANCE_PART_COST, whole(0), LANG.MAINTENANCE_PART_COST_NOTE],
    [LANG.MAINTENANCE_COST, whole(maintenance), LANG.MAINTENANCE_COST_NOTE],
    [LANG.TOTAL_BREAKDOWN_CREATED, whole(parseAmount(work.total_brks))],
    [LANG.BREAKDOWN_COST, whole(breakdowns), LANG.BREAKDOWN_COST_NOTE],
    [LANG.TOTAL_BREAKDOWN_HOURS, whole(parseAmount(work.brks_total_log_time))],
    [LANG.TOTAL_COST, whole(sumAmounts([maintenance, breakdowns]))],
  ]
}
