import { VMSService } from '@/admin/services/VMSService'
import { today } from '@/common/format/dates'
import { parseAmount, roundAmount, sumAmounts, type Amount } from '@/common/format/money'
import { toAbsoluteUrl } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { UserFacingError, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { createSeriesChart } from './charts'
import { ChosenPeriod, type PeriodValue } from './ChosenPeriod'
import { getPercentage } from './chartHelpers'
import { getDateBefore, formatDayLabel, getPeriodUntilToday, requireDates, type Period } from './periods'
import { Widgets } from './Widgets'

const ENTRY_GROUPS = ['visible_staff', 'invisible_staff', 'visitors'] as const

interface Trends {
  /** The keys are the labels of the time axis. */
  data?: Record<string, Record<'new_visitor' | 'total_visit', Amount> | null>
  ins?: Record<string, Amount>
}

interface Attendance {
  category: string
  present_ratio: Amount
  total_staff: Amount
}

/** Adds each group's percentage. If the rounded percentages add up to more than 100, one of them is reduced by 1. */
function addPercentages(ins: Trends['ins']) {
  const total = sumAmounts(ENTRY_GROUPS.map((group) => ins?.[group]))
  const shares = ENTRY_GROUPS.map((group) => Math.round(getPercentage(ins?.[group], total)))
  const reducedShareIndex = sumAmounts(shares) > 100 ? shares.findIndex((share) => share > 1) : -1
  return {
    ...ins,
    ...Object.fromEntries(ENTRY_GROUPS.map((group, at) => [`${group}_per`, shares[at]! - +(at === reducedShareIndex)])),
  }
}

function createVisitorTrendChart({ data }: Trends) {
  const times = Object.entries(data ?? {})
  const getPoints = (key: 'new_visitor' | 'total_visit') =>
    times.map(([, counts]) => ({ value: parseAmount(counts?.[key]) }))
  return createSeriesChart({
    ...{ kind: 'lines', title: '', height: 220, smooth: true },
    ...{ categoryTitle: LANG.TIME, valueTitle: LANG.VISIT_NUMBERS_AXIS },
    labels: times.map(([time]) => formatDayLabel(time)),
    series: [
      { name: LANG.NEW_VISITOR_SERIES, colour: '#f3a937', points: getPoints('new_visitor') },
      { name: LANG.TOTAL_VISIT_SERIES, colour: '#45b046', points: getPoints('total_visit') },
    ],
  })
}

function createAttendanceChart(categories: Attendance[], { startDate, endDate }: Period) {
  const points = categories.map(({ present_ratio, total_staff }) => {
    const value = parseAmount(present_ratio)
    const colour = value > 60 ? 'green' : value > 40 ? '#FFBF00' : 'red'
    return { value, colour, note: `${roundAmount(value, 0)}% (${parseAmount(total_staff)})` }
  })
  return createSeriesChart({
    ...{ kind: 'columns', height: 250, max: 100, labelAngle: 50 },
    ...{ categoryTitle: LANG.CATEGORY, valueTitle: LANG.ATTENDANCE_SHARE_AXIS },
    title: insertValues(LANG.ATTENDANCE_BY_CATEGORY_TITLE, { from: startDate, to: endDate }),
    labels: categories.map(({ category }) => category),
    series: [{ points }],
  })
}

function getReportNote(): string {
  const { VMS_UI_URL, SUPPORT_EMAIL } = settings
  const reportsText = VMS_UI_URL && insertValues(LANG.MORE_VISIT_REPORTS, { address: toAbsoluteUrl(VMS_UI_URL) })
  const contactText = SUPPORT_EMAIL && insertValues(LANG.CUSTOM_REPORTS_CONTACT, { email: SUPPORT_EMAIL })
  return [reportsText, contactText].filter(Boolean).join('. ')
}

async function openVisitReport(): Promise<void> {
  const answers = await openPrompt({
    heading: LANG.VISIT_REPORT,
    lines: [LANG.FILL_FORM_FOR_REPORTS],
    note: getReportNote(),
    fields: {
      fromDate: { type: 'date', label: LANG.FROM_DATE, initialValue: getDateBefore(1) },
      toDate: { type: 'date', label: LANG.TO_DATE, initialValue: today() },
      withPass: { type: 'checkbox', label: LANG.ONLY_VISITS_WITH_PASS },
    },
  })
  if (!answers) return
  const filledAnswers = Object.fromEntries(Object.entries(answers).filter(([, value]) => value))
  openWithSession(settings.VMS_URL + DataService.societyPath('datewisevisit'), { export: true, ...filledAnswers })
}

/** The people who come through the gate: visitors over time, and staff by category. */
export class VisitWidgets extends Widgets {
  trends?: Trends
  attenStatusDate: Period = getPeriodUntilToday(1, 'week')
  attendance_status_data: Attendance[] = []
  attendance__status_loading = true

  readonly vmsTrendChart = this.createWidget({
    chartId: 'vms_trend_chart',
    prepare: (to: string, from: string, time_type?: string) => ({ from, to, time_type }),
    request: (query) => DataService.getVMSMethodData(DataService.societyPath('visittrends'), query),
    handleReply: ({ data }: ApiReply<{ data?: Trends }>) => {
      if (!data?.data) throw new UserFacingError()
      return (this.trends = { ...data.data, ins: addPercentages(data.data.ins) })
    },
    createChart: createVisitorTrendChart,
  })

  readonly attendanceStatus = this.createWidget({
    chartId: 'attendance__status__chart',
    prepare: () => {
      requireDates(this.attenStatusDate.startDate, this.attenStatusDate.endDate)
      Object.assign(this, { attendance_status_data: [], attendance__status_loading: false })
      return { ...this.attenStatusDate }
    },
    request: ({ startDate, endDate }) => VMSService.getAttendanceStatusChart(startDate, endDate),
    handleReply: ({ data = [] }: ApiReply) => (this.attendance_status_data = getRowsOrThrow<Attendance>(data)),
    createChart: createAttendanceChart,
  })

  async vmsTrends(kind?: string, value?: PeriodValue, grouping?: string): Promise<void> {
    const { currentDate, previousDate } = this.host.getWidgets(ChosenPeriod).getdateWise(kind, value)
    await this.vmsTrendChart(currentDate, previousDate, grouping)
  }

  vmsReportPop(): void {
    void openVisitReport()
  }
}
