// A society's own fields, for the screens that fill them in or show them.
import { formatDate } from '@/common/format/dates'
import { parseJsonList } from '@/common/format/decoded'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import { CachedData } from '@/common/society/lookUp'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Field, Fields } from '@/common/ui/inputs/fields'
import { toChoices } from '@/common/ui/inputs/selection'
import { toFormField, getOptions } from '@/common/ui/inputs/storedField'
import { addStoredChoice } from '../blocks/labels'
import { ImportService } from '../services/ImportService'
import { inOrder, type CustomField, type FormType } from './customForm'

/** A record's `data`: the value of each field under its `col_name`, beside whatever else is kept there. */
export type CustomValues = Record<string, unknown>

/** The shown fields of a form, in their order. All who ask for one type share one load. */
export const getCustomFieldsCache = (type: FormType) =>
  new CachedData(
    `customFields.${type}`,
    () => ImportService.getForms(getSignedInUser().societyId, type, 1),
    shownFields,
  )

function shownFields(reply: unknown): CustomField[] | undefined {
  if (!containsList(reply)) return undefined
  const [form] = parseListReply<{ fields?: CustomField[] }>(reply).rows
  return inOrder(parseJsonList(form?.fields)).filter((field) => field.col_name && isFlagSet(field.is_enable ?? 1))
}

/**
 * For `FormFields` or `ask`, by column name. `held` are the record's values: a choice may have been renamed since. Of a
 * record that is `stored` already, only what it has is needed: a field may have become required since.
 */
export const createCustomInputs = (
  fields: readonly CustomField[] = [],
  held: CustomValues = {},
  stored?: CustomValues,
): Fields =>
  Object.fromEntries(
    fields.map((field) => {
      const input = inputHolding(field, held[field.col_name!])
      const isLacking = stored && (stored[field.col_name!] ?? '') === ''
      return [field.col_name, isLacking ? { ...input, required: false } : input]
    }),
  )

function inputHolding(field: CustomField, value: unknown): Field {
  const input = toFormField(field)
  if (input.type === 'choice')
    return { ...input, choices: addStoredChoice(toChoices(getOptions(field)), value as string) }
  // A number's field would drop the leading zeros of what people type.
  return input.type === 'number' ? { ...input, type: 'text' } : input
}

/** Each field's label, with its value in words. */
export const getCustomFacts = (fields: readonly CustomField[] = [], values: CustomValues = {}) =>
  fields.map((field): [label: string, text: string] => [field.name ?? '', inWords(field, values[field.col_name!])])

function inWords(field: CustomField, value: unknown): string {
  if (value == null) return ''
  const { type } = toFormField(field)
  if (type === 'checkbox') return isFlagSet(value as Flag) ? LANG.PLAIN_YES : LANG.NO
  return (type === 'date' && formatDate(String(value))) || String(value)
}
