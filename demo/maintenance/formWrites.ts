import { refusal, success, type AnyRecord, type Routes } from '../core/route'
import { nextId } from '../core/sampleHelpers'
import type { DemoField } from './forms'

const FORM_GONE = refusal('This does not exist any more.')

/** Clients send the choices as an array. The service stores and returns them as JSON text. */
const toStoredField = (field: AnyRecord) =>
  ({ ...field, option: field.option && JSON.stringify(field.option) }) as DemoField

function removeById<Row extends { id: number }>(rows: Row[], id: number, message: string) {
  const index = rows.findIndex((row) => row.id === id)
  return index < 0 ? FORM_GONE : success(rows.splice(index, 1)[0], message)
}

export const formWriteRoutes: Routes = {
  'POST form/v2/society/:site/field': ({ params, body }, { forms: { fields, forms } }) => {
    const society_id = Number(params.site)
    const form = forms.find((form) => form.society_id === society_id && form.type === body.form_type)
    if (!form) return FORM_GONE
    if (fields.some(({ id, name }) => form.field_ids.includes(id) && name === body.name)) {
      return refusal('The form has a field of this name already.')
    }
    const field = { ...toStoredField(body), id: nextId(fields), society_id }
    fields.push(field)
    form.field_ids.push(field.id)
    return success(field, 'Field created.')
  },
  'PUT form/v2/society/:site/field': ({ body }, { forms }) => {
    const field = forms.fields.find(({ id }) => id === body.id)
    return field ? success(Object.assign(field, toStoredField(body)), 'Field updated.') : FORM_GONE
  },
  'DELETE form/v2/society/:site/field/:id': ({ params }, { forms }) => {
    const id = Number(params.id)
    for (const form of forms.forms) form.field_ids = form.field_ids.filter((other) => other !== id)
    return removeById(forms.fields, id, 'Field deleted.')
  },

  'POST form/v2/society/:site/form': ({ body: { Name, type, society_id } }, { forms: { forms } }) => {
    const form = { id: nextId(forms), society_id, type, name: Name }
    forms.push({ ...form, field_ids: [] })
    return success(form, 'Template added.')
  },
  'DELETE form/v2/society/:site/form': ({ body }, { forms }) => removeById(forms.forms, body.id, 'Template deleted.'),
}
