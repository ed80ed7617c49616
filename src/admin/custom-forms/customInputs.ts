// The fields that a society has added to a form, for screens that edit or show their values.
import { formatDate } from '@/common/format/dates'
import { parseJsonList } from '@/common/format/parseJson'
import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { getSignedInUser } from '@/common/session/session'
import { CachedData } from '@/common/society/LookUpList'
import { isFlagSet, type Flag } from '@/common/society/records'
import type { Field, Fields } from '@/common/ui/inputs/fields'
import { toChoices } from '@/common/ui/inputs/selection'
import { toFormField, getOptions } from '@/common/ui/inputs/storedField'
import { addChoiceIfMissing } from '../blocks/labels'
import { ImportService } from '../services/ImportService'
import { sortByOrder, type CustomField, type FormType } from './customForm'

/** The values of the custom fields of a record. Each key is the `col_name` of a field. There can be other keys too. */
export type CustomValues = Record<string, unknown>

/** The shown fields of a form, in their order. Screens that need the same type share one request. */
export const getCustomFieldsCache = (type: FormType) =>
  new CachedData(
    `customFields.${type}`,
    () => ImportService.getForms(getSignedInUser().societyId, type, 1),
    parseShownFields,
  )

function parseShownFields(reply: unknown): CustomField[] | undefined {
  if (!containsList(reply)) return undefined
  const [form] = parseListReply<{ fields?: CustomField[] }>(reply).rows
  return sortByOrder(parseJsonList(form?.fields)).filter((field) => field.col_name && isFlagSet(field.is_enable ?? 1))
}

/**
 * Creates an input for each field, for `FormFields` or `openPrompt`. The keys are the column names. If the current
 * value is no longer one of the choices, it is offered too. A field that is empty in the saved record (`storedValues`)
 * may stay empty, because it may have become required after the record was saved.
 */
export const createCustomInputs = (
  fields: readonly CustomField[] = [],
  values: CustomValues = {},
  storedValues?: CustomValues,
): Fields =>
  Object.fromEntries(
    fields.map((field) => {
      const input = createCustomInput(field, values[field.col_name!])
      const wasEmpty = storedValues && (storedValues[field.col_name!] ?? '') === ''
      return [field.col_name, wasEmpty ? { ...input, required: false } : input]
    }),
  )

function createCustomInput(field: CustomField, value: unknown): Field {
  const input = toFormField(field)
  if (input.type === 'choice')
    return { ...input, choices: addChoiceIfMissing(toChoices(getOptions(field)), value as string) }
  // Uses a text input for numbers, because a number input would remove leading zeros.
  return input.type === 'number' ? { ...input, type: 'text' } : input
}

export const getCustomFacts = (fields: readonly CustomField[] = [], values: CustomValues = {}) =>
  fields.map((field): [label: string, text: string] => [field.name ?? '', formatValue(field, values[field.col_name!])])

function formatValue(field: CustomField, value: unknown): string {
  if (value == null) return ''
  const { type } = toFormField(field)
  if (type === 'checkbox') return isFlagSet(value as Flag) ? LANG.PLAIN_YES : LANG.NO
  return (type === 'date' && formatDate(String(value))) || String(value)
}
