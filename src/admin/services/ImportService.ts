import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { HttpApiService } from '@/common/http/HttpApiService'
import type { ApiReply } from '@/common/http/reply'
import type { SiteId } from '@/common/session/sessionRecord'
import { settings } from '@/common/settings'

export interface ImportField {
  id: number
  /** The field's rules, separated by "|", such as "required|email". */
  rule?: string
}

const getFormServiceUrl = (societyId: SiteId, path: string, version = 'v1') =>
  settings.FORM_SERVER_URL + encodedPath`${version}/society/${societyId}/${path}`

/** If the service refuses the sheet, the reply's `data` lists the errors. */
const createSheetUploader = (path: string) => (societyId: SiteId, form: FormData) =>
  HttpApiService.postFormDataRequest<ApiReply<string[]>>(getFormServiceUrl(societyId, path), form)

export const ImportService = {
  getModules: <Form = { id: number }>(societyId: SiteId) =>
    DataService.getMethod<ApiReply<Form[]>>(getFormServiceUrl(societyId, 'globalform'), { form_type: 'IMPORT-EXCEL' }),

  getModuleFields: <Field = ImportField>(societyId: SiteId, form_id: number) =>
    DataService.getMethod<ApiReply<Field[]>>(getFormServiceUrl(societyId, 'getfieldsbyformid'), { form_id }),

  getExcelHeading: createSheetUploader('excelheading'),
  validateField: createSheetUploader('validatecolumndata'),
  importData: createSheetUploader('importexceldata'),

  getForms: <Form>(societyId: SiteId, type: string | readonly string[], returnDefault?: boolean | number) =>
    DataService.getMethod<ApiReply<Form[]>>(getFormServiceUrl(societyId, 'form', 'v2'), {
      default: returnDefault || 0,
      [typeof type === 'string' ? 'type' : 'type[]']: type,
    }),
}
