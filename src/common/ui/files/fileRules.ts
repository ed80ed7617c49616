import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'

/** Which files are taken. */
export interface FileRules {
  /** In lower case, without the point. */
  extensions?: readonly string[]
  /** The screen's own words for its refusal. */
  wrongType?: string
  maxBytes?: number
}

/** Why a file is not taken; undefined when it is. */
export function getFileError(file: Pick<File, 'name' | 'size'>, rules: FileRules): string | undefined {
  const { extensions, maxBytes } = rules
  if (extensions && !extensions.some((extension) => file.name.toLowerCase().endsWith(`.${extension}`))) {
    return rules.wrongType ?? fill(LANG.ONLY_THESE_FILE_TYPES, { types: extensions.join(', ') })
  }
  if (maxBytes && file.size > maxBytes) {
    return fill(LANG.FILE_TOO_LARGE, { size: Number((maxBytes / 1e6).toFixed(1)) })
  }
}
