import { parseJsonObject } from '@/common/format/decoded'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import type { CustomField, CustomForm, FormType } from './customForm'

const address = (path: string) => `${DataService.getFormURL()}/${path}`

/** With `isDefault`, a society that has no form of its own is given the shared one. */
const byType =
  <Row>(path: string) =>
  (form_type: FormType, isDefault: 0 | 1 = 1) =>
    DataService.getMethod<ApiReply<Row[]>>(address(path), { form_type, default: isDefault })

/** Unlike in every other call, the rules travel decoded here. */
const saveBody = ({ type, society_id }: CustomForm, fields: readonly CustomField[], form_id?: number) => ({
  form: { form_type: type, form_name: `${type} _ ${society_id}`, form_id },
  fields: fields.map((field) => ({ ...field, rule: parseJsonObject(field.rule) ?? (field.rule || null) })),
})

/** The form service, as the form builder uses it. After a write, call `customFieldsOf(type).reload()`. */
export const CustomFormService = {
  getAllFormByType: byType<CustomForm>('getforms'),
  getAllFieldsByType: byType<CustomField>('getfields'),

  /** Makes the society's own copy of the shared form, with these fields. */
  addCloneForm: (form: CustomForm, fields: readonly CustomField[]) =>
    DataService.postMethod(address('addformfield'), saveBody(form, fields)),

  /** Replaces the fields that have an id, and adds the others. */
  updateFormField: (form: CustomForm, fields: readonly CustomField[]) =>
    DataService.postMethod(address('addformfield?action=update'), saveBody(form, fields, form.id)),

  updateSingleField({ rule, ...field }: CustomField) {
    const text = rule && typeof rule === 'object' ? JSON.stringify(rule) : rule
    return DataService.postMethod(address('updatefield'), { ...field, rule: text ?? null })
  },

  /** The shared form applies again. */
  deleteForm: (formId: number) => DataService.deleteMethod(address(encodedPath`deleteform?form_id=${formId}`)),
}
