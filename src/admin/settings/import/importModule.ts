import { LANG } from '@/common/language/texts'

/** A type of record that can be imported from a spreadsheet, such as household staff. */
export interface ImportModule {
  id: number
  name: string
}

export interface ModuleField {
  id: number
  name: string
  /** The key of the field. The import request contains this key for each column that is mapped to the field. */
  col_name: string
  /** Words that are separated by bars, such as "required|update_by". */
  rule?: string | null
}

/** The form types whose records can be imported. */
export const MAINTENANCE_FORM_TYPES = [
  'ASSET_FORM',
  'PM_IMPORT_FORM',
  'ITEM_IMPORT_FORM',
  'AMC_IMPORT_FORM',
  'COMPLIANCE_IMPORT_FORM',
]

export const ACTIONS = {
  Add: { code: 1, label: LANG.ADD },
  Update: { code: 2, label: LANG.UPDATE },
  Both: { code: 3, label: LANG.BOTH },
}

export type Action = keyof typeof ACTIONS

export const hasRule = ({ rule }: ModuleField, word: 'required' | 'update_by') => String(rule).split('|').includes(word)

/** Groups the fields for the select box of a column: first the required ones, last those that are already mapped. */
export function groupFieldsForMapping(fields: readonly ModuleField[], mapped: readonly string[]) {
  const unmapped = fields.filter(({ col_name }) => !mapped.includes(col_name))
  return [
    { label: LANG.REQUIRE_FIELDS, fields: unmapped.filter((field) => hasRule(field, 'required')) },
    { label: LANG.OPTIONAL_FIELDS, fields: unmapped.filter((field) => !hasRule(field, 'required')) },
    { label: LANG.MAPPED_FIELDS, fields: fields.filter((field) => !unmapped.includes(field)) },
  ].filter((group) => group.fields.length)
}
