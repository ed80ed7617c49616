import { encodedPath } from '@/common/http/address'
import type { CustomReport, ReportComponent } from '@/vantix/records/report'
import { deleteCall, get, getRawReply, createMainService, post, put } from './createService'
import { omitIfEmpty } from './inputSteps'

type ReportDraft = Partial<CustomReport>

const { addReport, updateReport, ...calls } = createMainService({
  getReports: get<CustomReport[], { id?: number } | void>('customreports', (query) => omitIfEmpty('id')(query!)),
  getAllDSRComponents: getRawReply<ReportComponent[]>('getdsrcomponents'),
  addReport: post<CustomReport, ReportDraft>('customreport'),
  updateReport: put<CustomReport, ReportDraft>('customreport'),
  deleteReport: deleteCall<unknown, CustomReport>(({ id }) => encodedPath`customreport?id=${id}`),
})

export const ReportService = {
  ...calls,
  saveReport: (report: ReportDraft) => (report.id ? updateReport : addReport)(report),
}
