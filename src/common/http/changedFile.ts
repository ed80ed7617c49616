import { fill } from '../language/fill'
import { LANG } from '../language/texts'
import { Refused } from './reply'

/** A chosen file that was corrected, moved or deleted since can't be read any more. */
export const changedFile = ({ name }: File) => new Refused(fill(LANG.FILE_HAS_CHANGED, { name }))

/** Before they are sent: no browser says afterwards why that failed, and some send an empty file. */
export async function refuseChangedFiles(form: FormData): Promise<void> {
  for (const file of form.values()) {
    if (typeof file === 'string') continue
    const reader = file.stream().getReader()
    await reader.read().catch(() => Promise.reject(changedFile(file)))
    void reader.cancel()
  }
}
