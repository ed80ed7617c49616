import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, startController } from '@/common/testing/harness'
import { dialogs } from '@/common/ui/dialogs/openDialog'
import { signInOnSite } from '../api/testing/signInOnSite'
import { TemplateController } from './TemplateController'

const FORM = 'form/v2/society/12/form'

test('shows a new template first, and removes it only when the service has deleted it', async () => {
  signInOnSite('admin')
  const screen = await startController(new TemplateController())
  void screen.addTemplate()
  const filled = dialogs[0]!.id
  await answerDialog({ Name: 'Water log', type: 'LOG' })
  expect(
    dialogs.map(({ id }) => id === filled),
    'a blank dialog in place of the filled one',
  ).toEqual([false])
  await answerDialog()
  expect(demo.getRequests(`POST ${FORM}`)[0]!.body).toEqual({ Name: 'Water log', type: 'LOG', society_id: 12 })
  const added = screen.forms[0]!
  expect([added.name, screen.forms.length]).toEqual(['Water log', 17])

  const restoreReply = demo.setReply(`DELETE ${FORM}`, refusal('No.'))
  await Promise.all([screen.deleteForm(added), answerDialog({})])
  expect(screen.forms).toContain(added)
  restoreReply()
  await Promise.all([screen.deleteForm(added), answerDialog({})])
  expect(screen.forms).not.toContain(added)
})
