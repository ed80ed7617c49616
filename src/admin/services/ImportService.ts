import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { HttpApiService } from '@/common/http/HttpApiService'
import type { ApiReply } from '@/common/http/reply'
import type { SiteId } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'

export interface ImportField {
  id: number
  /** Rules between bars: "required|email". */
  rule?: string
}

const address = (societyId: SiteId, path: string, version = 'v1') =>
  settings.FORM_SERVER_URL + encodedPath`${version}/society/${societyId}/${path}`

/** A refusal lists the sheet's faults in `data`. */
const upload = (path: string) => (societyId: SiteId, form: FormData) =>
  HttpApiService.postFormDataRequest<ApiReply<string[]>>(address(societyId, path), form)

/** The form service, as the spreadsheet import uses it. */
export const ImportService = {
  getModules: <Form = { id: number }>(societyId: SiteId) =>
    DataService.getMethod<ApiReply<Form[]>>(address(societyId, 'globalform'), { form_type: 'IMPORT-EXCEL' }),

  getModuleFields: <Field = ImportField>(societyId: SiteId, form_id: number) =>
    DataService.getMethod<ApiReply<Field[]>>(address(societyId, 'getfieldsbyformid'), { form_id }),

  getExcelHeading: upload('excelheading'),
  validateField: upload('validatecolumndata'),
  importData: upload('importexceldata'),

  getForms: <Form>(societyId: SiteId, type: string | readonly string[], returnDefault?: boolean | number) =>
    DataService.getMethod<ApiReply<Form[]>>(address(societyId, 'form', 'v2'), {
      default: returnDefault || 0,
      [typeof type === 'string' ? 'type' : 'type[]']: type,
    }),
}
