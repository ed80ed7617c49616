import { LANG } from '@/common/language/texts'

/** Something that a spreadsheet can be loaded into. */
export interface ImportModule {
  id: number
  name: string
}

export interface ModuleField {
  id: number
  name: string
  /** The key that a mapping gives to a heading. */
  col_name: string
  /** Words between bars: "required|update_by". */
  rule?: string | null
}

/** The society's forms of these types are offered after the form service's own modules. */
export const MAINTENANCE_FORMS = [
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

/** The fields as a heading's choice offers them: those still needed first, those already taken last. */
export function groupFields(fields: readonly ModuleField[], mapped: readonly string[]) {
  const free = fields.filter(({ col_name }) => !mapped.includes(col_name))
  return [
    { label: LANG.REQUIRE_FIELDS, fields: free.filter((field) => hasRule(field, 'required')) },
    { label: LANG.OPTIONAL_FIELDS, fields: free.filter((field) => !hasRule(field, 'required')) },
    { label: LANG.MAPPED_FIELDS, fields: fields.filter((field) => !free.includes(field)) },
  ].filter((group) => group.fields.length)
}
