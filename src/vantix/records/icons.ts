import {
  Calendar,
  Camera,
  Coins,
  File,
  FileArchive,
  FileImage,
  FileSpreadsheet,
  FileText,
  FileType,
  Hash,
  Keyboard,
  List,
  Upload,
  type IconNode,
} from 'lucide'
import { hasExtension } from '@/common/files/fileNames'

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

const BY_EXTENSION: [IconNode, string[]][] = [
  [FileText, ['pdf']],
  [FileSpreadsheet, ['xls', 'xlsx', 'xlsm', 'xltx', 'xltm']],
  [FileType, ['doc', 'docs', 'docx']],
  [FileArchive, ['zip', '7z', 'rar']],
  [FileImage, ['jpg', 'jpeg', 'gif', 'png', 'svg', 'img']],
]

/** The icon of a stored file. */
export const extClass = (address = '') => BY_EXTENSION.find(([, kinds]) => hasExtension(address, kinds))?.[0] ?? File
