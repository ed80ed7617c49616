import { Calendar, Camera, Coins, Hash, Keyboard, List, Upload, type IconNode } from 'lucide'

const FIELD_TYPE_ICONS: Record<string, IconNode> = {
  number: Hash,
  currency: Coins,
  picture: Camera,
  documents: Upload,
  file: Upload,
  date: Calendar,
  datetime: Calendar,
  dropdown: List,
}

export const dataTypeClass = (type: string) => FIELD_TYPE_ICONS[type] ?? Keyboard
