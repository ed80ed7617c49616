import type { CustomForm } from '@/admin/custom-forms/customForm'
import { refusal, success, type Call, type Handler, type AnyRecord, type Routes, type Site } from '../core/route'
import { nextId } from '../core/sampleHelpers'
import { findImportModules } from '../import/routes'
import { getForms } from '../maintenance/forms'
import { CHECKLIST_FORM } from '../tasks/records'
import { customForms } from './forms'

/**
 * Returns the society's own form for each requested type. If there is none, returns the shared form, but only if the
 * request allows this with `default`.
 */
function findForms({ query, params }: Call, site: Site): CustomForm[] {
  return [query.form_type ?? query.type].flat().flatMap((type) => {
    const findFormOfSociety = (id: number) =>
      customForms(site).forms.find((form) => form.type === type && form.society_id === id)
    return findFormOfSociety(Number(params.site)) ?? (Number(query.default) ? (findFormOfSociety(0) ?? []) : [])
  })
}

const getFormFields = (form: CustomForm, site: Site) =>
  customForms(site).fields.filter(({ form_id }) => form_id === form.id)

const saveForm: Handler = ({ body, query, params }, site) => {
  const { forms, fields } = customForms(site)
  if (query.action !== 'update')
    forms.push({ id: nextId(forms), type: body.form.form_type, society_id: Number(params.site) })
  const form = query.action === 'update' ? forms.find(({ id }) => id === body.form.form_id) : forms.at(-1)
  if (!form) return refusal('There is no such form.')

  for (const sentField of body.fields as AnyRecord[]) {
    const storedField = getFormFields(form, site).find(({ id }) => id === sentField.id)
    const idFields = { id: storedField?.id ?? nextId(fields), form_id: form.id, society_id: form.society_id }
    const field = {
      ...sentField,
      ...idFields,
      type: sentField.type,
      rule: sentField.rule ? JSON.stringify(sentField.rule) : null,
    }
    if (storedField) Object.assign(storedField, field)
    else fields.push(field)
  }
  return success(undefined, 'The form has been saved.')
}

export const customFormRoutes: Routes = {
  'GET form/v2/society/:site/form': (call, site) =>
    success([
      ...findForms(call, site).map((form) => ({ ...form, name: form.type, fields: getFormFields(form, site) })),
      ...getForms(site.forms, Number(call.params.site), [call.query.type]),
      ...findImportModules(call.query.type),
    ]),
  'GET form/v1/society/:site/getforms': (call, site) =>
    success(
      call.query.form_type === 'CHECKLIST' ? [{ id: CHECKLIST_FORM, name: 'Routine service' }] : findForms(call, site),
    ),
  'GET form/v1/society/:site/getfields': (call, site) =>
    success(findForms(call, site).flatMap((form) => getFormFields(form, site))),
  'POST form/v1/society/:site/addformfield': saveForm,
  'POST form/v1/society/:site/updatefield': ({ body }, site) => {
    const field = customForms(site).fields.find(({ id }) => id === body.id)
    return field
      ? success(Object.assign(field, body), 'The field has been updated.')
      : refusal('There is no such field.')
  },
  'DELETE form/v1/society/:site/deleteform': ({ query }, site) => {
    const store = customForms(site)
    const id = Number(query.form_id)
    if (!store.forms.some((form) => form.id === id && form.society_id)) return refusal('This form cannot be deleted.')
    store.forms = store.forms.filter((form) => form.id !== id)
    store.fields = store.fields.filter(({ form_id }) => form_id !== id)
    return success(undefined, 'The form has been deleted.')
  },
}
