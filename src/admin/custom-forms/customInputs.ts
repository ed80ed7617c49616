// A society's own fields, for the screens that fill them in or show them.
import { formatDate } from '@/common/format/dates'
import { decodedList } from '@/common/format/decoded'
import { isList, rowsOf } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { signedInUser } from '@/common/session/session'
import { Kept } from '@/common/society/lookUp'
import { isSet, type Flag } from '@/common/society/records'
import type { Field, Fields } from '@/common/ui/inputs/fields'
import { choicesOf } from '@/common/ui/inputs/selection'
import { inputOf, optionsOf } from '@/common/ui/inputs/storedField'
import { withHeld } from '../blocks/labels'
import { ImportService } from '../services/ImportService'
import { inOrder, type CustomField, type FormType } from './customForm'

/** A record's `data`: the value of each field under its `col_name`, beside whatever else is kept there. */
export type CustomValues = Record<string, unknown>

/** The shown fields of a form, in their order. All who ask for one type share one load. */
export const customFieldsOf = (type: FormType) =>
  new Kept(`customFields.${type}`, () => ImportService.getForms(signedInUser().societyId, type, 1), shownFields)

function shownFields(reply: unknown): CustomField[] | undefined {
  if (!isList(reply)) return undefined
  const [form] = rowsOf<{ fields?: CustomField[] }>(reply).rows
  return inOrder(decodedList(form?.fields)).filter((field) => field.col_name && isSet(field.is_enable ?? 1))
}

/**
 * For `FormFields` or `ask`, by column name. `held` are the record's values: a choice may have been renamed since. Of a
 * record that is `stored` already, only what it has is needed: a field may have become required since.
 */
export const customInputs = (
  fields: readonly CustomField[] = [],
  held: CustomValues = {},
  stored?: CustomValues,
): Fields =>
  Object.fromEntries(
    fields.map((field) => {
      const input = inputHolding(field, held[field.col_name!])
      const isLacking = stored && (stored[field.col_name!] ?? '') === ''
      return [field.col_name, isLacking ? { ...input, needed: false } : input]
    }),
  )

function inputHolding(field: CustomField, value: unknown): Field {
  const input = inputOf(field)
  if (input.type === 'choice') return { ...input, choices: withHeld(choicesOf(optionsOf(field)), value as string) }
  // A number's field would drop the leading zeros of what people type.
  return input.type === 'number' ? { ...input, type: 'text' } : input
}

/** Each field's label, with its value in words. */
export const customFacts = (fields: readonly CustomField[] = [], values: CustomValues = {}) =>
  fields.map((field): [label: string, text: string] => [field.name ?? '', inWords(field, values[field.col_name!])])

function inWords(field: CustomField, value: unknown): string {
  if (value == null) return ''
  const { type } = inputOf(field)
  if (type === 'checkbox') return isSet(value as Flag) ? LANG.PLAIN_YES : LANG.NO
  return (type === 'date' && formatDate(String(value))) || String(value)
}
