import { Calendar, Camera, Coins, Hash, Keyboard, List, Upload, type IconNode } from 'lucide'

const BY_FIELD_TYPE: Record<string, IconNode> = {
  number: Hash,
  currency: Coins,
  picture: Camera,
  documents: Upload,
  file: Upload,
  date: Calendar,
  datetime: Calendar,
  dropdown: List,
}

/** The icon of a field's type. */
export const dataTypeClass = (type: string) => BY_FIELD_TYPE[type] ?? Keyboard
