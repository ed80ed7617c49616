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
import { getPeriod, periodPath, type Period } from '../complaints/reports/period'
import { slicesByStatus } from '../complaints/slices'
import { getComplaintPlace, getAssignedStaffName, userName } from '../complaints/wording'

const PERIODS = {
  today: () => getPeriod(),
  week: () => getPeriod({ fromDate: getYMD(subtractnoofdays(today(), 7)) }),
  month() {
    const dayOf = (months: number, day: number, now = new Date()) =>
      getYMD(new Date(now.getFullYear(), now.getMonth() + months, day))
    return { fromDate: dayOf(0, 1), toDate: dayOf(1, 0) }
  },
}

const momentOf = (stamp?: string | null) => formatDate(parseServerTime(stamp), 'DD-MMM-YYYY hh:mm:ss A')

/** A row may bring its nature's name in place of the id. */
export const natureOf = ({ complaint_type }: Complaint) => getChoiceLabel(natures.choices, complaint_type ?? '')

const changeValueFormate = (complaint: Complaint) => ({
  ...complaint,
  flat_no: getComplaintPlace(complaint),
  complaint_type: natureOf(complaint),
  status: getStatusLabel(complaint.status),
  staff_name: getAssignedStaffName(complaint),
  created_by: userName(complaint.created_by),
  updated_by: userName(complaint.updated_by),
  created_at: momentOf(complaint.created_at),
  updated_at: momentOf(complaint.updated_at),
})

const LABELS: Record<string, string> = CONSTANTS.COM_LABEL

/** Of all fields but the ids, which say nothing beside the names that they stand for. */
const labelsOf = (complaint: object) =>
  Object.fromEntries(
    Object.keys(complaint)
      .filter((name) => !/(^|_)id$/.test(name))
      .map((name) => [name, LABELS[name] ?? toSentence(name)]),
  )

/** The complaints that one staff member was given in a period. */
export class PerformanceController extends Controller {
  period: keyof typeof PERIODS | 'between' = 'today'
  inputData: Period = { fromDate: '', toDate: '' }
  readonly staffData = this.addController(
    new LoadedList<Complaint, Period>((period) =>
      DataService.getRequest(encodedPath`complaintByStaffIdDate/${this.userId}` + periodPath(period)),
    ),
  )
  private userId = 0

  /** Of each complaint, only its whole hours count. */
  get timeCount(): number {
    return this.staffData.rows.reduce((hours, { spent_time }) => hours + (num(spent_time) || 0), 0)
  }

  get slices() {
    return slicesByStatus(this.staffData.rows, ['Open', 'WIP', 'Resolved', 'Closed'])
  }

  open(userId: number): Promise<void> {
    this.userId = userId
    return this.choose('today')
  }

  async choose(period: PerformanceController['period']): Promise<void> {
    this.period = period
    if (period !== 'between') await this.staffData.load(PERIODS[period]())
  }

  async btwnDateStaffComplaint(): Promise<void> {
    const { fromDate, toDate } = this.inputData
    const empty = fromDate ? 'toDate' : 'fromDate'
    if (!validateForm([[!fromDate || !toDate, LANG.PLEASE_SELECT_FROM_DATE_AND_TO_DATE, empty]])) return
    if (fromDate > today()) this.staffData.clear()
    else await this.staffData.load({ fromDate, toDate })
  }

  async viewDetail(complaint: Complaint): Promise<void> {
    await showDetail(LANG.COMPLAINT_DETAILS, changeValueFormate(complaint), LABELS)
  }

  async opeComplaintDetail({ com_no }: Complaint): Promise<void> {
    const reply = await this.acceptedReply(
      'detail',
      DataService.getRequest<Complaint | Complaint[]>(encodedPath`complaintByNumber/${com_no}`),
    )
    const [complaint] = [reply].flat()
    if (!complaint) return reply && toast('info', LANG.MSG_NO_DATA)
    const shown = changeValueFormate(complaint)
    await showDetail(LANG.COMPLAINT_DETAILS, shown, labelsOf(shown))
  }
}
