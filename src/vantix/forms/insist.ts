import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'

/**
 * A write that belongs to one that is stored by now, such as the end of a renewed contract. Until it succeeds or the
 * person lets it be, it is offered again below `failure`.
 */
export async function insist(write: () => Promise<unknown>, failure: string): Promise<void> {
  while (!(await write())) {
    if (!(await ask({ heading: LANG.WARNING, lines: [failure], ok: LANG.TRY_AGAIN, cancel: LANG.CLOSE }))) return
  }
}
