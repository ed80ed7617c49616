import { getOwnSiteId } from '@/admin/services/AuthService'
import { VantixService } from '@/admin/services/VantixService'
import { today } from '@/common/format/dates'
import { parseAmount, type Amount } from '@/common/format/money'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { RefusedError, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { isRecord } from '@/common/markup/values'
import { resolveEmployee } from '@/common/society/userNames'
import { series, shares } from './charts'
import { BLUE, GREEN, ORANGE, ranking, RED } from './figures'
import { ago, startOf, type Count } from './periods'
import { Widgets } from './Widgets'

type Employee = { employee?: { user_id: Count } | null } & Partial<Record<'hour' | 'minute' | 'wo' | 'score', Amount>>

type Attendance = { category: string; present: Amount; approved: Amount }

/** Those of our own. A site may have added others. */
const WO_STATUSES = new Map([
  ['OPEN', LANG.WO_OPEN],
  ['STARTED', LANG.WO_STARTED],
  ['HOLD', LANG.WO_HOLD],
  ['COMPLETED', LANG.WO_COMPLETED],
  ['CANCELLED', LANG.WO_CANCELLED],
])

const nameOf = ({ employee }: Employee) => resolveEmployee(employee?.user_id ?? '')

const averageHours = ({ hour, minute, wo }: Employee) =>
  parseAmount(wo) && (parseAmount(hour) + parseAmount(minute) / 60) / parseAmount(wo)

/** The service sends a list, or a record by category. */
function attendanceIn(sent: object): Attendance[] {
  const rows = Object.entries(sent)
  if (!rows.every(([, row]) => isRecord(row))) throw new RefusedError()
  return rows.map(([category, row]) => ({ category, ...row }))
}

function attendanceChart(rows: Attendance[]) {
  const points = (key: 'present' | 'approved') => rows.map((row) => ({ value: parseAmount(row[key]) }))
  return series({
    ...{ kind: 'columns', height: 240, categoryTitle: LANG.CATEGORY, labelAngle: rows.length > 4 ? 30 : 0 },
    labels: rows.map(({ category }) => category),
    series: [
      { name: LANG.PRESENT, points: points('present') },
      { name: LANG.APPROVED, points: points('approved') },
    ],
  })
}

/** How work orders are got through, and by whom. Each record keeps the period that was last chosen. */
export class PerformanceWidgets extends Widgets {
  empPerformance: { sort: 'top' | 'bottom'; empQuantity: Count; duration?: Count } = { sort: 'top', empQuantity: '5' }
  /** `data` is the headings, then a row for each category. */
  vmsAttendance: { duration?: Count; data?: (string | number)[][] } = {}
  woRatio: { duration?: Count } = {}
  woCompletion: { duration?: Count } = {}
  pmCompliance: { duration?: Count } = {}
  pmComplianceData?: unknown
  woRatioData_d: Record<string, Amount> = {}

  /** By status; without a period, of all time. */
  readonly vantixWoRatioKpi = this.widget({
    id: 'woRatioKpi',
    period: (duration?: Count) => {
      this.woRatio.duration = duration
      this.woRatioData_d = {}
      return duration ? startOf(duration) : 'ALL'
    },
    request: VantixService.getWoRatio,
    rows: ({ data }: ApiReply<Record<string, Amount>[]>) =>
      Object.entries((this.woRatioData_d = data?.[0] ?? {})).map(([status, count], place) => ({
        label: WO_STATUSES.get(status) ?? status,
        value: parseAmount(count),
        colour: [RED, ORANGE, GREEN, BLUE, 'grey'][place],
        isPulledOut: place === 0 || place === 2,
      })),
    chart: (slices) => shares({ kind: 'doughnut', slices }),
  })

  readonly vantixWoCompletionKpi = this.widget({
    id: 'woComplitionKpi',
    period: (duration: Count) => startOf((this.woCompletion.duration = duration)),
    request: VantixService.getWoAverageComplitionTime,
    rows: ({ data = [] }: ApiReply) => getRowsOrThrow<Employee>(data),
    chart: (rows) =>
      ranking(
        LANG.AVERAGE_TIME_HOURS,
        rows.map((row) => [nameOf(row), averageHours(row)]),
      ),
  })

  readonly vantixEmployeePerformanceKpi = this.widget({
    id: 'employeePerformaceKpi',
    period: (duration: Count) => startOf((this.empPerformance.duration = duration)),
    request: (from) => {
      const { sort, empQuantity } = this.empPerformance
      const ranked =
        sort === 'bottom' ? VantixService.getEmployeePerformanceAsc : VantixService.getEmployeePerformanceDesc
      return ranked(from, empQuantity, 1)
    },
    rows: ({ data = [] }: ApiReply) => getRowsOrThrow<Employee>(data),
    chart: (rows) =>
      ranking(
        LANG.SCORE,
        rows.map((row) => [nameOf(row), parseAmount(row.score)]),
      ),
  })

  /** Of the staff who come through the gate. */
  readonly vmsAttendanceKpi = this.widget({
    id: 'vmsAttendance',
    period: (duration: Count) => ((this.vmsAttendance.duration = duration) === 'today' ? today() : startOf(duration)),
    request: (fromDate) =>
      DataService.getVMSMethodData(encodedPath`v1/society/${getOwnSiteId()}/categorywsieattendancecount`, {
        fromDate,
        toDate: today(),
      }),
    rows: ({ data = {} }: ApiReply<object>) => {
      const rows = attendanceIn(data)
      const figures = rows.map(({ category, present, approved }) => [
        category,
        parseAmount(present),
        parseAmount(approved),
      ])
      this.vmsAttendance.data = [['Category', 'Present', 'Approved'], ...figures]
      return rows
    },
    chart: attendanceChart,
  })

  /** Of planned maintenance: what each employee was given, and has completed. */
  readonly pmComplianceKpi = this.widget({
    id: 'pmCompliance',
    period: (months: Count) => {
      this.pmComplianceData = [['Employee', 'Assigned', 'Completed']]
      return ago((this.pmCompliance.duration = months))
    },
    request: VantixService.getPmCompliance,
    rows: ({ data }: ApiReply) => (this.pmComplianceData = data ?? this.pmComplianceData),
  })
}
