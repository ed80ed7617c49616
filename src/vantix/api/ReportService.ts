import { encodedPath } from '@/common/http/address'
import type { CustomReport, ReportComponent } from '@/vantix/records/report'
import { deleteCall, get, getBare, mainService, post, put } from './maintenanceService'
import { whenSet } from './shapes'

type ReportDraft = Partial<CustomReport>

const { addReport, updateReport, ...calls } = mainService({
  getReports: get<CustomReport[], { id?: number } | void>('customreports', (given) => whenSet('id')(given!)),
  getAllDSRComponents: getBare<ReportComponent[]>('getdsrcomponents'),
  addReport: post<CustomReport, ReportDraft>('customreport'),
  updateReport: put<CustomReport, ReportDraft>('customreport'),
  deleteReport: deleteCall<unknown, CustomReport>(({ id }) => encodedPath`customreport?id=${id}`),
})

export const ReportService = {
  ...calls,
  saveReport: (report: ReportDraft) => (report.id ? updateReport : addReport)(report),
}
