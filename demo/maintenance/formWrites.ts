import { refusal, success, type AnyRecord, type Routes } from '../core/route'
import { nextId } from '../core/sample'
import type { DemoField } from './forms'

const GONE = refusal('This does not exist any more.')

/** Choices arrive as a list, and are kept and answered as JSON text. */
const asStored = (field: AnyRecord) => ({ ...field, option: field.option && JSON.stringify(field.option) }) as DemoField

function takeOut<Row extends { id: number }>(rows: Row[], id: number, message: string) {
  const at = rows.findIndex((row) => row.id === id)
  return at < 0 ? GONE : success(rows.splice(at, 1)[0], message)
}

export const formWriteRoutes: Routes = {
  'POST form/v2/society/:site/field': ({ params, body }, { forms: { fields, forms } }) => {
    const society_id = Number(params.site)
    const form = forms.find((form) => form.society_id === society_id && form.type === body.form_type)
    if (!form) return GONE
    if (fields.some(({ id, name }) => form.field_ids.includes(id) && name === body.name)) {
      return refusal('The form has a field of this name already.')
    }
    const field = { ...asStored(body), id: nextId(fields), society_id }
    fields.push(field)
    form.field_ids.push(field.id)
    return success(field, 'Field created.')
  },
  'PUT form/v2/society/:site/field': ({ body }, { forms }) => {
    const field = forms.fields.find(({ id }) => id === body.id)
    return field ? success(Object.assign(field, asStored(body)), 'Field updated.') : GONE
  },
  'DELETE form/v2/society/:site/field/:id': ({ params }, { forms }) => {
    const id = Number(params.id)
    for (const form of forms.forms) form.field_ids = form.field_ids.filter((other) => other !== id)
    return takeOut(forms.fields, id, 'Field deleted.')
  },

  'POST form/v2/society/:site/form': ({ body: { Name, type, society_id } }, { forms: { forms } }) => {
    const form = { id: nextId(forms), society_id, type, name: Name }
    forms.push({ ...form, field_ids: [] })
    return success(form, 'Template added.')
  },
  'DELETE form/v2/society/:site/form': ({ body }, { forms }) => takeOut(forms.forms, body.id, 'Template deleted.'),
}
