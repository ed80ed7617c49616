/*
 * Loads figures on work orders, staff and planned maintenance for a chosen period. The widgets
 * share one path through `createWidget`: `prepare` stores the chosen duration and turns it into a
 * start date, `request` uses that date, `handleReply` checks or stores the reply, and
 * `createChart` draws what `handleReply` returned. Work order counts and attendance are kept in
 * fields as well as drawn, while planned maintenance is kept as data alone, without a chart.
 */
import { getOwnSiteId } from '@/admin/services/AuthService'
import { VantixService } from '@/admin/services/VantixService'
import { today } from '@/common/format/dates'
import { parseAmount, type Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { UserFacingError, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { isRecord } from '@/common/markup/values'
import { resolveEmployee } from '@/common/society/userNames'
import { createSeriesChart, createPieChart } from './charts'
import { BLUE, GREEN, ORANGE, createColumnChart, RED } from './chartHelpers'
import { getDateBefore, getStartDate, type NumberOrText } from './periods'
import { Widgets } from './Widgets'

type EmployeeFigures = { employee?: { user_id: NumberOrText } | null } & Partial<
  Record<'hour' | 'minute' | 'wo' | 'score', Amount>
>

type Attendance = { category: string; present: Amount; approved: Amount }

/** The standard statuses. A site may have additional ones. */
const STATUS_LABELS = new Map([
  ['OPEN', LANG.WO_OPEN],
  ['STARTED', LANG.WO_STARTED],
  ['HOLD', LANG.WO_HOLD],
  ['COMPLETED', LANG.WO_COMPLETED],
  ['CANCELLED', LANG.WO_CANCELLED],
])

const getEmployeeName = ({ employee }: EmployeeFigures) => resolveEmployee(employee?.user_id ?? '')

/**
 * The `&&` returns 0 for an employee without work orders instead of dividing by zero. With 5
 * hours, 30 minutes and 2 work orders, the result is (5 + 0.5) / 2 = 2.75.
 */
const getAverageHours = ({ hour, minute, wo }: EmployeeFigures) =>
  parseAmount(wo) && (parseAmount(hour) + parseAmount(minute) / 60) / parseAmount(wo)

/** The service sends a list, or a record with the categories as keys. */
function parseAttendance(reply: object): Attendance[] {
  const rows = Object.entries(reply)
  if (!rows.every(([, row]) => isRecord(row))) throw new UserFacingError()
  // In a list, the keys are positions such as "0", but the row is spread second, so its own
  // `category` replaces them. In a record, a key such as "Guards" becomes the category of a row
  // that has none itself.
  return rows.map(([category, row]) => ({ category, ...row }))
}

/**
 * Up to four category names stay level. From five categories on, the labels get an angle of 30.
 */
function createAttendanceChart(rows: Attendance[]) {
  const getPoints = (key: 'present' | 'approved') => rows.map((row) => ({ value: parseAmount(row[key]) }))
  return createSeriesChart({
    ...{ kind: 'columns', height: 240, categoryTitle: LANG.CATEGORY, labelAngle: rows.length > 4 ? 30 : 0 },
    labels: rows.map(({ category }) => category),
    series: [
      { name: LANG.PRESENT, points: getPoints('present') },
      { name: LANG.APPROVED, points: getPoints('approved') },
    ],
  })
}

/** The progress of work orders and the performance of employees. `duration` is the period that was chosen last. */
export class PerformanceWidgets extends Widgets {
  empPerformance: { sort: 'top' | 'bottom'; empQuantity: NumberOrText; duration?: NumberOrText } = {
    sort: 'top',
    empQuantity: '5',
  }
  /** `data` contains the headings, and then a row for each category. */
  vmsAttendance: { duration?: NumberOrText; data?: (string | number)[][] } = {}
  woRatio: { duration?: NumberOrText } = {}
  woCompletion: { duration?: NumberOrText } = {}
  pmCompliance: { duration?: NumberOrText } = {}
  pmComplianceData?: unknown
  woRatioData_d: Record<string, Amount> = {}

  /** The number of work orders by status. Without a period, it counts all work orders. */
  readonly vantixWoRatioKpi = this.createWidget({
    chartId: 'woRatioKpi',
    // Clears the old counts before the request. An omitted or empty duration asks for "ALL" in
    // place of a start date.
    prepare: (duration?: NumberOrText) => {
      this.woRatio.duration = duration
      this.woRatioData_d = {}
      return duration ? getStartDate(duration) : 'ALL'
    },
    request: VantixService.getWoRatio,
    // Keeps the counts under their status codes in `woRatioData_d` and makes the slices from them.
    // Colours and pulled-out slices go by the position in the reply, not by status. A status
    // without a label shows its code.
    handleReply: ({ data }: ApiReply<Record<string, Amount>[]>) =>
      Object.entries((this.woRatioData_d = data?.[0] ?? {})).map(([status, count], index) => ({
        label: STATUS_LABELS.get(status) ?? status,
        value: parseAmount(count),
        colour: [RED, ORANGE, GREEN, BLUE, 'grey'][index],
        isPulledOut: index === 0 || index === 2,
      })),
    createChart: (slices) => createPieChart({ kind: 'doughnut', slices }),
  })

  readonly vantixWoCompletionKpi = this.createWidget({
    chartId: 'woComplitionKpi',
    // The inner assignment stores the duration and passes the same value on to `getStartDate`.
    prepare: (duration: NumberOrText) => getStartDate((this.woCompletion.duration = duration)),
    request: VantixService.getWoAverageComplitionTime,
    handleReply: ({ data = [] }: ApiReply) => getRowsOrThrow<EmployeeFigures>(data),
    createChart: (rows) =>
      createColumnChart(
        LANG.AVERAGE_TIME_HOURS,
        rows.map((row) => [getEmployeeName(row), getAverageHours(row)]),
      ),
  })

  readonly vantixEmployeePerformanceKpi = this.createWidget({
    chartId: 'employeePerformaceKpi',
    prepare: (duration: NumberOrText) => getStartDate((this.empPerformance.duration = duration)),
    request: (from) => {
      // Read when the request is made, so a change to the sort order or quantity counts from the
      // next load.
      const { sort, empQuantity } = this.empPerformance
      const requestPerformance =
        sort === 'bottom' ? VantixService.getEmployeePerformanceAsc : VantixService.getEmployeePerformanceDesc
      return requestPerformance(from, empQuantity, 1)
    },
    handleReply: ({ data = [] }: ApiReply) => getRowsOrThrow<EmployeeFigures>(data),
    createChart: (rows) =>
      createColumnChart(
        LANG.SCORE,
        rows.map((row) => [getEmployeeName(row), parseAmount(row.score)]),
      ),
  })

  /** The attendance of staff by category, as recorded at the gate. */
  readonly vmsAttendanceKpi = this.createWidget({
    chartId: 'vmsAttendance',
    // "today" gives a range that starts and ends on the present day, as `toDate` is today in
    // either case.
    prepare: (duration: NumberOrText) =>
      (this.vmsAttendance.duration = duration) === 'today' ? today() : getStartDate(duration),
    request: (fromDate) =>
      DataService.getVMSMethodData(encodedPath`v1/society/${getOwnSiteId()}/categorywsieattendancecount`, {
        fromDate,
        toDate: today(),
      }),
    handleReply: ({ data = {} }: ApiReply<object>) => {
      const rows = parseAttendance(data)
      const figures = rows.map(({ category, present, approved }) => [
        category,
        parseAmount(present),
        parseAmount(approved),
      ])
      // The headings must keep the order of the values in `figures`. The chart gets the parsed
      // rows instead, without headings.
      this.vmsAttendance.data = [['Category', 'Present', 'Approved'], ...figures]
      return rows
    },
    createChart: createAttendanceChart,
  })

  /** How much planned maintenance each employee was assigned, and how much of it is completed. */
  readonly pmComplianceKpi = this.createWidget({
    chartId: 'pmCompliance',
    prepare: (months: NumberOrText) => {
      // Starts with the headings alone, which remain if the reply has no data.
      this.pmComplianceData = [['Employee', 'Assigned', 'Completed']]
      return getDateBefore((this.pmCompliance.duration = months))
    },
    request: VantixService.getPmCompliance,
    handleReply: ({ data }: ApiReply) => (this.pmComplianceData = data ?? this.pmComplianceData),
  })
}
