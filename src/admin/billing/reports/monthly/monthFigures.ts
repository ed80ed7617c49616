import { parseJsonObject, parseJsonList } from '@/common/format/parseJson'
import { sumAmounts, type Amount } from '@/common/format/money'

export interface ReportDetail {
  detail: {
    flat_no: string
    name?: string
    phone_no?: string
    summary?: unknown
    payment?: Amount
    adjustment?: Amount
  }[]
  readingDetail?: { flat_no: string; gridUnit?: Amount; dgUnit?: Amount }[]
}

/** A bill's figures: arrears, current amount, total, late-payment charge, payments, adjustments and consumption. */
const BILL_FIGURE_NAMES = ['arr', 'curr', 'amt', 'sur', 'pay', 'adj', 'con'] as const

export type BillFigures = Record<(typeof BILL_FIGURE_NAMES)[number], number>

export interface MonthBill extends Partial<Record<keyof BillFigures, Amount>> {
  flat_no: string
  name?: string
  phone_no?: string
  /** Whether the service has sent the bill's amounts. If not, the bill is listed, but the totals don't include it. */
  hasSummary: boolean
}

export type TowerFigures = BillFigures & { tower: string }

const getUnitConsumptions = ({ readingDetail }: ReportDetail) =>
  parseJsonList(readingDetail).map(({ flat_no, gridUnit, dgUnit }) => ({
    flat_no,
    con: sumAmounts([gridUnit, dgUnit]),
  }))

export function parseBills(report: ReportDetail): MonthBill[] {
  const consumption = new Map(getUnitConsumptions(report).map(({ flat_no, con }) => [flat_no, con]))
  return parseJsonList(report.detail).map(({ flat_no, name, phone_no, summary, payment, adjustment }) => {
    const row = { flat_no, name, phone_no, pay: payment, adj: adjustment }
    // The summary is a list of amounts. Only the position of an amount tells what it means.
    const summaryValues = parseJsonObject<Amount[]>(summary)
    if (!summaryValues) return { ...row, hasSummary: false }
    return {
      ...row,
      hasSummary: true,
      arr: summaryValues[2],
      curr: summaryValues[4],
      amt: summaryValues[5],
      sur: summaryValues[10],
      con: consumption.get(flat_no),
    }
  })
}

export function sumBillFigures(bills: readonly MonthBill[]): BillFigures {
  const billsWithSummary = bills.filter(({ hasSummary }) => hasSummary)
  return Object.fromEntries(
    BILL_FIGURE_NAMES.map((name) => [name, sumAmounts(billsWithSummary.map((bill) => bill[name]))]),
  ) as BillFigures
}

const getTowerLetter = ({ flat_no }: { flat_no: string }) => String(flat_no).charAt(0).toUpperCase()

/** A tower's consumption includes all its meters, even those of units without a bill. */
export function createTowerFigures(report: ReportDetail): TowerFigures[] {
  const [readings, bills] = [getUnitConsumptions(report), parseBills(report).filter(({ hasSummary }) => hasSummary)]
  return [...new Set([...readings, ...bills].map(getTowerLetter))].sort().map((tower) => {
    const isInTower = (row: { flat_no: string }) => getTowerLetter(row) === tower
    return {
      tower,
      ...sumBillFigures(bills.filter(isInTower)),
      con: sumAmounts(readings.filter(isInTower).map(({ con }) => con)),
    }
  })
}
