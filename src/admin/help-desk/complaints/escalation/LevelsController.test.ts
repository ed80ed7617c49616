import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, startController, getShownMessages } from '@/common/testing/harness'
import { dialogs } from '@/common/ui/dialogs/openDialog'
import { LevelsController } from './LevelsController'

const ADD = 'POST main/v1/society/:society/addEscalationLevel'

test('a new level gets the next number of its category, even if a colleague has just added one', async () => {
  const [escalation, colleague] = [await openScreen(LevelsController), await startController(new LevelsController())]
  for (const each of [escalation, colleague]) {
    void each.addEscalation('NOT_CLOSED')
    await answerDialog({ name: 'x'.repeat(60), emails: '' })
  }
  expect(colleague.getCategoryLevels('NOT_CLOSED').map(({ level }) => level)).toEqual([1, 2, 3, 4])
})

test('changing the addresses of a level keeps the name that a colleague has changed meanwhile', async () => {
  const [escalation, colleague] = [await openScreen(LevelsController), await startController(new LevelsController())]
  const [level] = escalation.getCategoryLevels('NOT_CLOSED')
  void colleague.editEscalation(level!)
  await answerDialog({ name: 'Duty office', emails: level!.emails })
  void escalation.editEscalation(level!)
  await answerDialog({ name: level!.name, emails: 'duty@demo.example' })
  expect(escalation.getCategoryLevels('NOT_CLOSED')[0]).toMatchObject({
    name: 'Duty office',
    emails: 'duty@demo.example',
  })
})

test.each([
  [{ name: 'x'.repeat(61), emails: '' }, 'warning: Name should be less then or equal to 60 characters !'],
  [{ name: 'Board', emails: 'x'.repeat(151) }, 'warning: Emails should be <= 150 characters'],
  [{ name: 'Board', emails: '' }, 'error: Too many levels'],
])('the form stays open if a level is invalid or refused (%#)', async (form, message) => {
  const escalation = await openScreen(LevelsController)
  demo.setReply(ADD, refusal('Too many levels'))
  void escalation.addEscalation('NOT_ASSIGNED')
  await answerDialog(form)
  expect(getShownMessages()).toEqual([message])
  expect(dialogs[0]?.props).toHaveProperty('fields')
})
