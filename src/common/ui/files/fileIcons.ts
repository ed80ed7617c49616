import { File, FileArchive, FileImage, FileSpreadsheet, FileText, FileType, type IconNode } from 'lucide'
import { hasExtension } from '@/common/files/fileNames'
import { getFileNameFromAddress } from './storedFiles'

const ICONS_WITH_EXTENSIONS: [IconNode, string[]][] = [
  [FileText, ['pdf']],
  [FileSpreadsheet, ['xls', 'xlsx', 'xlsm', 'xltx', 'xltm']],
  [FileType, ['doc', 'docs', 'docx']],
  [FileArchive, ['zip', '7z', 'rar']],
  [FileImage, ['jpg', 'jpeg', 'gif', 'png', 'svg', 'img']],
]

/** The icon of a stored file. */
export const extClass = (address: string) =>
  ICONS_WITH_EXTENSIONS.find(([, extensions]) => hasExtension(getFileNameFromAddress(address), extensions))?.[0] ?? File
