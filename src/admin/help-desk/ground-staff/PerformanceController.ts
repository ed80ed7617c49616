import { natures } from '@/admin/services/deskLookUps'
import type { Complaint } from '@/common/complaints/complaintRecord'
import { getStatusLabel } from '@/common/complaints/statuses'
import { CONSTANTS } from '@/common/constants'
import { getYMD, subtractnoofdays } from '@/common/format/calendarDays'
import { formatDate, parseServerTime, today } from '@/common/format/dates'
import { num } from '@/common/format/numbers'
import { toSentence } from '@/common/format/wording'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { toast } from '@/common/toast'
import { showDetail } from '@/common/ui/dialogs/details'
import { validateForm } from '@/common/ui/inputs/checks'
import { getChoiceLabel } from '@/common/ui/inputs/selection'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { fillMissingDatesWithToday, toPeriodPath, type Period } from '../complaints/reports/period'
import { createStatusSlices } from '../complaints/chartSlices'
import { getComplaintPlace, getAssignedStaffName, getUserName } from '../complaints/wording'

const PERIOD_GETTERS = {
  today: () => fillMissingDatesWithToday(),
  week: () => fillMissingDatesWithToday({ fromDate: getYMD(subtractnoofdays(today(), 7)) }),
  month() {
    const getDate = (monthOffset: number, day: number, now = new Date()) =>
      getYMD(new Date(now.getFullYear(), now.getMonth() + monthOffset, day))
    return { fromDate: getDate(0, 1), toDate: getDate(1, 0) }
  },
}

const formatTimestamp = (stamp?: string | null) => formatDate(parseServerTime(stamp), 'DD-MMM-YYYY hh:mm:ss A')

/** Some rows contain the name of the complaint type, not its id. `getChoiceLabel` returns such a name unchanged. */
export const getNatureName = ({ complaint_type }: Complaint) => getChoiceLabel(natures.choices, complaint_type ?? '')

const changeValueFormate = (complaint: Complaint) => ({
  ...complaint,
  flat_no: getComplaintPlace(complaint),
  complaint_type: getNatureName(complaint),
  status: getStatusLabel(complaint.status),
  staff_name: getAssignedStaffName(complaint),
  created_by: getUserName(complaint.created_by),
  updated_by: getUserName(complaint.updated_by),
  created_at: formatTimestamp(complaint.created_at),
  updated_at: formatTimestamp(complaint.updated_at),
})

const LABELS: Record<string, string> = CONSTANTS.COM_LABEL

/**
 * Ids get no label, so `showDetail` leaves them out. They aren't needed, because the complaint also contains the names.
 */
const createFieldLabels = (complaint: object) =>
  Object.fromEntries(
    Object.keys(complaint)
      .filter((name) => !/(^|_)id$/.test(name))
      .map((name) => [name, LABELS[name] ?? toSentence(name)]),
  )

/** The complaints of one staff member in a period, with the hours that were spent on them. */
export class PerformanceController extends Controller {
  period: keyof typeof PERIOD_GETTERS | 'between' = 'today'
  inputData: Period = { fromDate: '', toDate: '' }
  readonly staffData = this.addController(
    new LoadedList<Complaint, Period>((period) =>
      DataService.getRequest(encodedPath`complaintByStaffIdDate/${this.userId}` + toPeriodPath(period)),
    ),
  )
  private userId = 0

  /** The hours of each complaint are rounded down before they are added. */
  get timeCount(): number {
    return this.staffData.rows.reduce((hours, { spent_time }) => hours + (num(spent_time) || 0), 0)
  }

  get statusSlices() {
    return createStatusSlices(this.staffData.rows, ['Open', 'WIP', 'Resolved', 'Closed'])
  }

  loadTodaysPerformance(userId: number): Promise<void> {
    this.userId = userId
    return this.changePeriod('today')
  }

  async changePeriod(period: PerformanceController['period']): Promise<void> {
    this.period = period
    // For "between", the person enters the dates first.
    if (period !== 'between') await this.staffData.load(PERIOD_GETTERS[period]())
  }

  async btwnDateStaffComplaint(): Promise<void> {
    const { fromDate, toDate } = this.inputData
    const missingField = fromDate ? 'toDate' : 'fromDate'
    if (!validateForm([[!fromDate || !toDate, LANG.PLEASE_SELECT_FROM_DATE_AND_TO_DATE, missingField]])) return
    if (fromDate > today()) this.staffData.clear()
    else await this.staffData.load({ fromDate, toDate })
  }

  async viewDetail(complaint: Complaint): Promise<void> {
    await showDetail(LANG.COMPLAINT_DETAILS, changeValueFormate(complaint), LABELS)
  }

  async opeComplaintDetail({ com_no }: Complaint): Promise<void> {
    const reply = await this.getAcceptedReply(
      'detail',
      DataService.getRequest<Complaint | Complaint[]>(encodedPath`complaintByNumber/${com_no}`),
    )
    const [complaint] = [reply].flat()
    if (!complaint) return reply && toast('info', LANG.MSG_NO_DATA)
    const details = changeValueFormate(complaint)
    await showDetail(LANG.COMPLAINT_DETAILS, details, createFieldLabels(details))
  }
}
