import { Calendar, Hash, ListOrdered, ToggleRight, Type, type IconNode } from 'lucide'
import { LANG } from '@/common/language/texts'
import type { CustomField } from '../customForm'

interface Kind {
  label: string
  picture: IconNode
  /** What a new field of this kind starts with. */
  field: CustomField
}

const BLANK = {
  col_name: null,
  data: null,
  default_value: null,
  rule: null,
  option: null,
  is_system: 0,
  order: 1,
} as const

function kind(label: string, picture: IconNode, type: string, icon: string, name: string, more = {}): Kind {
  const field = { ...BLANK, type, icon, name, ...more }
  return { label, picture, field }
}

export const PALETTE = [
  kind(LANG.DATE, Calendar, 'Date', 'calendar', 'Enter-label name'),
  kind(LANG.TEXT, Type, 'Text', 'font', 'Enter label-name'),
  kind(LANG.MULTIPLE, ListOrdered, 'Multiple', 'list-ol', 'Enter-label-name', { option: '[]', showModal: true }),
  kind(LANG.NUMBER, Hash, 'Number', 'sort-numeric-asc', 'Enter label name'),
  kind(LANG.SWITCH, ToggleRight, 'Toggle', 'toggle-on', 'Enter_label name'),
]

export const pictureOf = ({ type }: CustomField) => PALETTE.find(({ field }) => field.type === type)?.picture ?? Type
