import { Calendar, Hash, ListOrdered, ToggleRight, Type, type IconNode } from 'lucide'
import { LANG } from '@/common/language/texts'
import type { CustomField } from '../customForm'

interface PaletteEntry {
  label: string
  picture: IconNode
  /** The initial properties of a new field of this type. */
  field: CustomField
}

const NEW_FIELD_DEFAULTS = {
  col_name: null,
  data: null,
  default_value: null,
  rule: null,
  option: null,
  is_system: 0,
  order: 1,
} as const

function createPaletteEntry(
  label: string,
  picture: IconNode,
  type: string,
  icon: string,
  name: string,
  extraProperties = {},
): PaletteEntry {
  const field = { ...NEW_FIELD_DEFAULTS, type, icon, name, ...extraProperties }
  return { label, picture, field }
}

export const FIELD_PALETTE = [
  createPaletteEntry(LANG.DATE, Calendar, 'Date', 'calendar', 'Enter-label name'),
  createPaletteEntry(LANG.TEXT, Type, 'Text', 'font', 'Enter label-name'),
  createPaletteEntry(LANG.MULTIPLE, ListOrdered, 'Multiple', 'list-ol', 'Enter-label-name', {
    option: '[]',
    showModal: true,
  }),
  createPaletteEntry(LANG.NUMBER, Hash, 'Number', 'sort-numeric-asc', 'Enter label name'),
  createPaletteEntry(LANG.SWITCH, ToggleRight, 'Toggle', 'toggle-on', 'Enter_label name'),
]

export const getFieldPicture = ({ type }: CustomField) =>
  FIELD_PALETTE.find(({ field }) => field.type === type)?.picture ?? Type
