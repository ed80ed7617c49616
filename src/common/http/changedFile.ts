import { fill } from '../language/fill'
import { LANG } from '../language/texts'
import { Refused } from './reply'

/** A chosen file that was corrected or moved since can't be read any more, so it was never sent. */
export const changedFile = (file: Blob) =>
  new Refused(fill(LANG.FILE_HAS_CHANGED, { name: file instanceof File ? file.name : '' }))

export async function refuseChangedFiles(form: FormData): Promise<void> {
  for (const file of form.values()) {
    if (typeof file === 'string') continue
    await file
      .slice(0, 1)
      .arrayBuffer()
      .catch(() => Promise.reject(changedFile(file)))
  }
}
