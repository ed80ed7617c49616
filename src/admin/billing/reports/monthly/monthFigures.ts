import { parseJsonObject, parseJsonList } from '@/common/format/decoded'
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

/** Arrears, current amount, total amount, late-payment charge, payments, adjustments and consumption. */
const FIGURES = ['arr', 'curr', 'amt', 'sur', 'pay', 'adj', 'con'] as const

export type MonthFigures = Record<(typeof FIGURES)[number], number>

export interface MonthBill extends Partial<Record<keyof MonthFigures, Amount>> {
  flat_no: string
  name?: string
  phone_no?: string
  /** A bill without its summary is listed, but adds to no total. */
  counts: boolean
}

export type TowerFigures = MonthFigures & { tower: string }

const consumptionsOf = ({ readingDetail }: ReportDetail) =>
  parseJsonList(readingDetail).map(({ flat_no, gridUnit, dgUnit }) => ({
    flat_no,
    con: sumAmounts([gridUnit, dgUnit]),
  }))

export function billsOf(report: ReportDetail): MonthBill[] {
  const consumption = new Map(consumptionsOf(report).map(({ flat_no, con }) => [flat_no, con]))
  return parseJsonList(report.detail).map(({ flat_no, name, phone_no, summary, payment, adjustment }) => {
    const row = { flat_no, name, phone_no, pay: payment, adj: adjustment }
    // The summary is a list, in which only its place says what a figure is.
    const list = parseJsonObject<Amount[]>(summary)
    if (!list) return { ...row, counts: false }
    return {
      ...row,
      counts: true,
      arr: list[2],
      curr: list[4],
      amt: list[5],
      sur: list[10],
      con: consumption.get(flat_no),
    }
  })
}

export function totalsOf(bills: readonly MonthBill[]): MonthFigures {
  const counted = bills.filter(({ counts }) => counts)
  return Object.fromEntries(
    FIGURES.map((name) => [name, sumAmounts(counted.map((bill) => bill[name]))]),
  ) as MonthFigures
}

const towerOf = ({ flat_no }: { flat_no: string }) => String(flat_no).charAt(0).toUpperCase()

/** A tower's consumption is that of all its meters, also of units without a bill. */
export function towersOf(report: ReportDetail): TowerFigures[] {
  const [readings, bills] = [consumptionsOf(report), billsOf(report).filter(({ counts }) => counts)]
  return [...new Set([...readings, ...bills].map(towerOf))].sort().map((tower) => {
    const isOwn = (row: { flat_no: string }) => towerOf(row) === tower
    return { tower, ...totalsOf(bills.filter(isOwn)), con: sumAmounts(readings.filter(isOwn).map(({ con }) => con)) }
  })
}
