import { at } from '@/common/http/address'
import { del, get, getBare, mainService, post, put } from './maintenanceService'
import { whenSet } from './shapes'

/** A kind of component that a report can hold, with its heading, display parameters and options. */
export type ReportComponent = Record<string, unknown>

/** The definition of a custom report. */
export interface CustomReport {
  id: number
  name: string
  /** "DSR" for a daily status report. */
  type: string
  /** Its configured components. */
  data?: unknown
}

type ReportDraft = Omit<CustomReport, 'id'> & { id?: number }

const { addReport, updateReport, ...calls } = mainService({
  getReports: get<CustomReport[], { id?: number } | void>('customreports', (given) => whenSet('id')(given!)),
  getAllDSRComponents: getBare<ReportComponent[]>('getdsrcomponents'),
  addReport: post<CustomReport, ReportDraft>('customreport'),
  updateReport: put<CustomReport, ReportDraft>('customreport'),
  deleteReport: del<unknown, CustomReport>(({ id }) => at`customreport?id=${id}`),
})

export const ReportService = {
  ...calls,
  saveReport: (report: ReportDraft) => (report.id ? updateReport : addReport)(report),
}
