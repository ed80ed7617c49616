// The dialogs that change one thing about a field. Each stays open until the service has accepted.
import { parseListOrSingle } from '@/common/format/decoded'
import { LANG } from '@/common/language/texts'
import { askQuestion, type Field } from '@/common/ui/dialogs/ask'
import { getOptions } from '@/common/ui/inputs/storedField'
import { ruleOf, type CustomField } from '../customForm'
import type { FormBuilderController as Builder } from './FormBuilderController'

function askOne(field: CustomField, input: Field, save: (value: unknown) => Promise<boolean>) {
  const heading = field.name || LANG.ADD_FIELD
  return askQuestion({ heading, fields: { value: input }, okLabel: LANG.SAVE, onSave: ({ value }) => save(value) })
}

export function editLabel(builder: Builder, field: CustomField) {
  const input: Field = { type: 'text', label: LANG.LABEL_OF_FIELD, required: true, initialValue: field.name }
  return askOne(field, input, (name) => builder.updateField(field, { name: String(name) }))
}

export function editChoices(builder: Builder, field: CustomField) {
  const value = getOptions(field).join('\n')
  const input: Field = {
    type: 'lines',
    label: LANG.OPTIONS,
    hint: LANG.ONE_CHOICE_A_LINE,
    rows: 6,
    initialValue: value,
  }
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
  editRule(builder, field, 'length', {
    type: 'number',
    label: LANG.FIELD_LENGTH,
    min: 1,
    initialValue: ruleOf(field).length,
  })

export const editGroup = (builder: Builder, field: CustomField) =>
  editRule(builder, field, 'group_id', {
    type: 'text',
    label: LANG.GROUP,
    initialValue: String(ruleOf(field).group_id ?? ''),
  })

export function editPreCondition(builder: Builder, field: CustomField) {
  const label = LANG.PRE_CONDITION
  const stored = parseListOrSingle(ruleOf(field).pre_condition || null).map(String)
  if (!builder.purposes)
    return editRule(builder, field, 'pre_condition', { type: 'text', label, initialValue: stored.join() })

  // A purpose that has been deleted since stays on offer here, so that it can be seen and taken out.
  const names = new Map(stored.map((code) => [code, code]))
  for (const { value, key } of builder.purposes.list.value ?? []) names.set(value, key)
  const choices = [...names].map(([value, label]) => ({ value, label }))
  return editRule(builder, field, 'pre_condition', {
    type: 'many',
    label,
    hint: LANG.PURPOSE,
    choices,
    initialValue: stored,
  })
}
