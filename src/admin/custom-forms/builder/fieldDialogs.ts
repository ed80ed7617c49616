// Each dialog changes one property of a field. It stays open until the service has accepted the change.
import { parseListOrSingleValue } from '@/common/format/parseJson'
import { LANG } from '@/common/language/texts'
import { openPrompt, type Field } from '@/common/ui/dialogs/ask'
import { getOptions } from '@/common/ui/inputs/storedField'
import { parseRules, type CustomField } from '../customForm'
import type { FormBuilderController as Builder } from './FormBuilderController'

function openFieldDialog(field: CustomField, input: Field, save: (value: unknown) => Promise<boolean>) {
  const heading = field.name || LANG.ADD_FIELD
  return openPrompt({ heading, fields: { value: input }, okLabel: LANG.SAVE, onSave: ({ value }) => save(value) })
}

export function openLabelDialog(builder: Builder, field: CustomField) {
  const input: Field = { type: 'text', label: LANG.LABEL_OF_FIELD, required: true, initialValue: field.name }
  return openFieldDialog(field, input, (name) => builder.updateField(field, { name: String(name) }))
}

export function openChoicesDialog(builder: Builder, field: CustomField) {
  const storedChoices = getOptions(field).join('\n')
  const input: Field = {
    type: 'lines',
    label: LANG.OPTIONS,
    hint: LANG.ONE_CHOICE_A_LINE,
    rows: 6,
    initialValue: storedChoices,
  }
  const parseLines = (text: unknown) =>
    String(text)
      .split('\n')
      .map((line) => line.trim())
      .filter(Boolean)
  return openFieldDialog(field, input, (text) =>
    builder.updateField(field, { option: JSON.stringify(parseLines(text)) }),
  )
}

function openRuleDialog(builder: Builder, field: CustomField, key: string, input: Field) {
  return openFieldDialog(field, input, (value) => builder.updateRule(field, { [key]: value }))
}

export const openLengthDialog = (builder: Builder, field: CustomField) =>
  openRuleDialog(builder, field, 'length', {
    type: 'number',
    label: LANG.FIELD_LENGTH,
    min: 1,
    initialValue: parseRules(field).length,
  })

export const openGroupDialog = (builder: Builder, field: CustomField) =>
  openRuleDialog(builder, field, 'group_id', {
    type: 'text',
    label: LANG.GROUP,
    initialValue: String(parseRules(field).group_id ?? ''),
  })

export function openPreConditionDialog(builder: Builder, field: CustomField) {
  const label = LANG.PRE_CONDITION
  const storedCodes = parseListOrSingleValue(parseRules(field).pre_condition || null).map(String)
  if (!builder.purposes)
    return openRuleDialog(builder, field, 'pre_condition', { type: 'text', label, initialValue: storedCodes.join() })

  // The rule may contain a purpose that was deleted later. Offer it too, so that the person can see and remove it.
  const purposeNames = new Map(storedCodes.map((code) => [code, code]))
  for (const { value, key } of builder.purposes.list.value ?? []) purposeNames.set(value, key)
  const choices = [...purposeNames].map(([value, label]) => ({ value, label }))
  return openRuleDialog(builder, field, 'pre_condition', {
    type: 'many',
    label,
    hint: LANG.PURPOSE,
    choices,
    initialValue: storedCodes,
  })
}
