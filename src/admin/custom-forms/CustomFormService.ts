import { parseJsonObject } from '@/common/format/parseJson'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import type { CustomField, CustomForm, FormType } from './customForm'

const getFormServiceUrl = (path: string) => `${DataService.getFormURL()}/${path}`

/** With `isDefault`, the service returns the shared form if the society has no form of its own. */
const createRequestByType =
  <Row>(path: string) =>
  (form_type: FormType, isDefault: 0 | 1 = 1) =>
    DataService.getMethod<ApiReply<Row[]>>(getFormServiceUrl(path), { form_type, default: isDefault })

/** The body of requests that save a form with its fields. Only here, a field's rules are an object, not JSON text. */
const createFormBody = ({ type, society_id }: CustomForm, fields: readonly CustomField[], form_id?: number) => ({
  form: { form_type: type, form_name: `${type} _ ${society_id}`, form_id },
  fields: fields.map((field) => ({ ...field, rule: parseJsonObject(field.rule) ?? (field.rule || null) })),
})

/** The form builder's requests. After a write, call `getCustomFieldsCache(type).reload()` to update other screens. */
export const CustomFormService = {
  getAllFormByType: createRequestByType<CustomForm>('getforms'),
  getAllFieldsByType: createRequestByType<CustomField>('getfields'),

  /** Creates the society's own copy of the shared form, with these fields. */
  addCloneForm: (form: CustomForm, fields: readonly CustomField[]) =>
    DataService.postMethod(getFormServiceUrl('addformfield'), createFormBody(form, fields)),

  /** Replaces the fields that have an id, and adds the others. */
  updateFormField: (form: CustomForm, fields: readonly CustomField[]) =>
    DataService.postMethod(getFormServiceUrl('addformfield?action=update'), createFormBody(form, fields, form.id)),

  updateSingleField({ rule, ...field }: CustomField) {
    const ruleText = rule && typeof rule === 'object' ? JSON.stringify(rule) : rule
    return DataService.postMethod(getFormServiceUrl('updatefield'), { ...field, rule: ruleText ?? null })
  },

  /** Deletes the society's own form. After that, the shared form applies again. */
  deleteForm: (formId: number) =>
    DataService.deleteMethod(getFormServiceUrl(encodedPath`deleteform?form_id=${formId}`)),
}
