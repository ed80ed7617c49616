// The dialogs that change one thing about a field. Each stays open until the service has accepted.
import { listOrOne } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import { ask, type Field } from '@/common/ui/dialogs/ask'
import { optionsOf } from '@/common/ui/inputs/storedField'
import { ruleOf, type CustomField } from '../customForm'
import type { FormBuilderController as Builder } from './FormBuilderController'

function askOne(field: CustomField, input: Field, save: (value: unknown) => Promise<boolean>) {
  const heading = field.name || LANG.ADD_FIELD
  return ask({ heading, fields: { value: input }, ok: LANG.SAVE, save: ({ value }) => save(value) })
}

export function editLabel(builder: Builder, field: CustomField) {
  const input: Field = { type: 'text', label: LANG.LABEL_OF_FIELD, needed: true, value: field.name }
  return askOne(field, input, (name) => builder.updateField(field, { name: String(name) }))
}

export function editChoices(builder: Builder, field: CustomField) {
  const value = optionsOf(field).join('\n')
  const input: Field = { type: 'lines', label: LANG.OPTIONS, hint: LANG.ONE_CHOICE_A_LINE, rows: 6, value }
  const linesOf = (text: unknown) =>
    String(text)
      .split('\n')
      .map((line) => line.trim())
      .filter(Boolean)
  return askOne(field, input, (text) => builder.updateField(field, { option: JSON.stringify(linesOf(text)) }))
}

function editRule(builder: Builder, field: CustomField, key: string, input: Field) {
  return askOne(field, input, (value) => builder.updateRule(field, { [key]: value }))
}

export const editLength = (builder: Builder, field: CustomField) =>
  editRule(builder, field, 'length', { type: 'number', label: LANG.FIELD_LENGTH, min: 1, value: ruleOf(field).length })

export const editGroup = (builder: Builder, field: CustomField) =>
  editRule(builder, field, 'group_id', { type: 'text', label: LANG.GROUP, value: String(ruleOf(field).group_id ?? '') })

export function editPreCondition(builder: Builder, field: CustomField) {
  const label = LANG.PRE_CONDITION
  const stored = listOrOne(ruleOf(field).pre_condition || null).map(String)
  if (!builder.purposes) return editRule(builder, field, 'pre_condition', { type: 'text', label, value: stored.join() })

  // A purpose that has been deleted since stays on offer here, so that it can be seen and taken out.
  const names = new Map(stored.map((code) => [code, code]))
  for (const { value, key } of builder.purposes.list.value ?? []) names.set(value, key)
  const choices = [...names].map(([value, label]) => ({ value, label }))
  return editRule(builder, field, 'pre_condition', { type: 'many', label, hint: LANG.PURPOSE, choices, value: stored })
}
