import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'

export interface FileRules {
  /** In lower case, without the dot. */
  extensions?: readonly string[]
  wrongTypeText?: string
  maxBytes?: number
}

export function getFileError(file: Pick<File, 'name' | 'size'>, rules: FileRules): string | undefined {
  const { extensions, maxBytes } = rules
  if (extensions && !extensions.some((extension) => file.name.toLowerCase().endsWith(`.${extension}`))) {
    return rules.wrongTypeText ?? insertValues(LANG.ONLY_THESE_FILE_TYPES, { types: extensions.join(', ') })
  }
  if (maxBytes && file.size > maxBytes) {
    return insertValues(LANG.FILE_TOO_LARGE, { size: Number((maxBytes / 1e6).toFixed(1)) })
  }
}
