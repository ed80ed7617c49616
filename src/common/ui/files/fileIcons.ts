import { File, FileArchive, FileImage, FileSpreadsheet, FileText, FileType, type IconNode } from 'lucide'
import { hasExtension } from '@/common/files/fileNames'
import { getNameFromAddress } from './storedFiles'

const BY_EXTENSION: [IconNode, string[]][] = [
  [FileText, ['pdf']],
  [FileSpreadsheet, ['xls', 'xlsx', 'xlsm', 'xltx', 'xltm']],
  [FileType, ['doc', 'docs', 'docx']],
  [FileArchive, ['zip', '7z', 'rar']],
  [FileImage, ['jpg', 'jpeg', 'gif', 'png', 'svg', 'img']],
]

/** The icon of a stored file. */
export const extClass = (address: string) =>
  BY_EXTENSION.find(([, kinds]) => hasExtension(getNameFromAddress(address), kinds))?.[0] ?? File
