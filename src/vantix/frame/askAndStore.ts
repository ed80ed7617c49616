import { isNoError, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller, type Report } from '@/common/screen/Controller'
import { askQuestion, type Answers, type Fields, type Question } from '@/common/ui/dialogs/ask'

export const isSavedReply = (reply: ApiReply) => isNoError(reply) && Boolean(reply.data)

/** For a write that belongs to no screen. Its outcome is told like any other's. */
export class Write<Stored> extends Controller {
  stored?: Stored

  async run(request: () => Promise<ApiReply<Stored>>, report?: Report<ApiReply<Stored>>): Promise<boolean> {
    const reply = await this.sendWrite('write', request, { isAccepted: isSavedReply, ...report })
    this.stored = reply?.data
    return Boolean(reply)
  }
}

/**
 * A short form that stays open until the service has stored it, and `thenRead` has brought the list that holds it. Answers
 * the stored record; undefined when dismissed.
 */
export async function askAndSave<const F extends Fields, Stored>(
  question: Omit<Question<F>, 'onSave'>,
  store: (answers: Answers<F>) => Promise<ApiReply<Stored>>,
  thenRead?: () => Promise<unknown>,
  after?: (reply: ApiReply<Stored>) => Promise<unknown>,
): Promise<Stored | undefined> {
  const write = new Write<Stored>()
  await askQuestion<F>({
    okLabel: LANG.SAVE,
    ...question,
    onSave: (answers) => write.run(() => store(answers), { reloadAfterwards: thenRead, afterAccepted: after }),
  })
  return write.stored
}
