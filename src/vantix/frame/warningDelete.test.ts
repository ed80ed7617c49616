import { expect, test } from 'vitest'
import { answerDialog, getTopmostDialogProps } from '@/common/testing/harness'
import { warningDelete } from './warningDelete'

test.each([
  [[], 'Lift will be deleted permanently.', {}, { child: false }],
  [[{}], 'Lift has child Asset(s).', { scope: 'parent' }, { child: false }],
  [[{}], 'Lift has child Asset(s).', { scope: 'all' }, { child: true }],
  [[{}], 'Lift has child Asset(s).', undefined, undefined],
])(
  'with the children %j it shows "%s", and for the answer %j it returns %j',
  async (_children, line, answer, meaning) => {
    const question = warningDelete({ Name: 'Lift', _children })
    expect(getTopmostDialogProps()?.lines).toContain(line)
    await answerDialog(answer)
    expect(await question).toEqual(meaning)
  },
)
