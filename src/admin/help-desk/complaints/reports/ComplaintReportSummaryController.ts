import { AdminScreen } from '@/admin/shell/AdminScreen'
import type { StaffMember } from '@/common/complaints/complaintRecord'
import { withQuery, type Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { getPageSessionQuery } from '@/common/http/sessionQuery'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import type { Names } from '@/common/society/globalCons'
import { openPrompt } from '@/common/ui/dialogs/ask'
import type { NatureRow } from '../set-up/natureForms'
import { createConsolidatedReportLoader } from './consolidatedReport'
import { createExportFields, createExportQuery } from './exportForm'
import { fillMissingDatesWithToday } from './period'

/** In this address, the parameters of the session must come before those of the report. */
function openReportInNewTab(query: Query): void {
  const address = withQuery(`${settings.SERVER_URL}report/complaintreport`, getPageSessionQuery())
  window.open(withQuery(address, query), '_blank', 'noreferrer')
}

export class ComplaintReportSummaryController extends AdminScreen {
  rptObj = { ...fillMissingDatesWithToday(), isComment: false }
  /** The period of the displayed report. The dates in the form (`rptObj`) may be different. */
  period = fillMissingDatesWithToday()
  readonly result = this.addController(
    createConsolidatedReportLoader(() => ({ ...this.period, societyId: this.loggedinUser.societyId })),
  )
  nature_list_all: Names = {}
  staff_list_all: Names = {}

  override start(): void {
    void this.getComplaintReport()
    void this.initCtrl()
  }

  async getComplaintReport(): Promise<void> {
    this.period = fillMissingDatesWithToday(this.rptObj)
    await this.result.load()
  }

  exportComplaintReport(): void {
    const { fromDate: from, toDate: to } = fillMissingDatesWithToday(this.rptObj)
    openReportInNewTab({ from, to, export: 1, comment: Number(this.rptObj.isComment) })
  }

  async exportComplaintReport_v2(): Promise<void> {
    await openPrompt({
      heading: LANG.EXPORT_SELECTED_DATA,
      fields: createExportFields(fillMissingDatesWithToday(this.rptObj), this.nature_list_all),
      okLabel: LANG.EXPORT,
      onSave: (form) => {
        openReportInNewTab(createExportQuery(form))
        return true
      },
    })
  }

  clearAll(): void {
    this.rptObj = { fromDate: '', toDate: '', isComment: false }
  }

  private async initCtrl(): Promise<void> {
    const [natures, staff] = await Promise.all([
      this.loadRows<NatureRow>('getComplaintAndStaffType'),
      this.loadRows<StaffMember>('getAllStaff'),
    ])
    const staffTypes: Names = Object.fromEntries(natures.map((row) => [row.staff_type_id, row.staff_type]))
    this.nature_list_all = Object.fromEntries(natures.map((row) => [row.complaint_category_id, row.complaint_category]))
    this.staff_list_all = Object.fromEntries(
      staff
        .filter(({ group_name }) => group_name === 'groundstaff')
        .map(({ user_id, name, staff_type }) => [
          user_id,
          [name, staffTypes[staff_type || '']].filter(Boolean).join(' => '),
        ]),
    )
  }

  private async loadRows<Row>(path: string): Promise<Row[]> {
    return parseListReply<Row>(
      await this.getAcceptedReply(path, DataService.getRequest(path), { isAccepted: containsList }),
    ).rows
  }
}
