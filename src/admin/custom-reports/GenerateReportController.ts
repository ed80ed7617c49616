import { DataService } from '@/common/http/DataService'
import { openWithSession } from '@/common/http/openWithSession'
import { hasNoError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'
import { confirmDeletion } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { AdminScreen } from '../shell/AdminScreen'
import { ViewStack } from '../shell/ViewStack'
import {
  needsInput,
  isValueMissing,
  parseParameters,
  createReportQuery,
  type ReportRun,
  type StoredReport,
} from './reportRun'

/** Runs the society's stored reports. The main API creates each report as a web page, which opens in a new window. */
export class GenerateReportController extends AdminScreen {
  editableObj?: ReportRun

  readonly page = this.addController(new ViewStack(this.shell, { read: LANG.REPORT, run: LANG.PARAMETERS }))
  readonly customreportDataForSociety = this.addController(
    new LoadedList<StoredReport>(() => DataService.postRequest('getCustomForSociety')),
  )

  override start(): void {
    void this.customreportDataForSociety.load()
  }

  /** Opens the form for the report's parameters. If there is nothing to fill in, the report runs immediately. */
  fillEditable(report: StoredReport): void {
    const param = parseParameters(report, this.loggedinUser.societyId)
    this.editableObj = { ...report, param }
    if (param.some(needsInput)) this.page.show('run')
    else this.execute()
  }

  execute(): void {
    if (this.checkParameter())
      openWithSession(`${settings.SERVER_URL}generatecustomreport?${createReportQuery(this.editableObj!)}`)
  }

  async deleteCustomReport(report: StoredReport): Promise<void> {
    if (!(await confirmDeletion([LANG.DO_YOU_WANT_TO_DELETE_THIS_RECORD, report.name]))) return
    // The service expects the spelling "deletcustomereport".
    const request = () => DataService.postRequest('deletcustomereport', report)
    const reloadReports = this.customreportDataForSociety.reload
    await this.sendWrite(`delete ${report.name}`, request, { isAccepted: hasNoError, reloadAfterwards: reloadReports })
  }

  private checkParameter(): boolean {
    return validateForm(
      this.editableObj!.param.map((one) => [isValueMissing(one), LANG.FILL_STARRED_VALUES, one.param_name]),
    )
  }
}
