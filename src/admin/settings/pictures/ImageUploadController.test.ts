import { refusal } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo, waitUntilSettled, waitOneTurn } from '@/common/testing/harness'
import { closeTopmostView, hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { dialogs } from '@/common/ui/dialogs/openDialog'
import { ImageUploadController } from './ImageUploadController'

test.each([
  ['{"motto":"Say \\"yes\\""}', '{"motto":"Say \\"yes\\""}'],
  ['{\\"logo\\":\\"a.png\\"}', '{"logo":"a.png"}'],
  ['{broken', '{broken'],
])('a save sends the settings %s back completely, also after a refused save', async (data, sent) => {
  demo.setReply('GET main/society/:id', { id: 12, name: 'Lakeview', Address: 'Old Road', data })
  demo.setReply('PUT main/society/:id', refusal('No.'))
  const screen = await openScreen(ImageUploadController)
  screen.setEditedSociety({ ...screen.society.value!, address: 'New Road' })
  await screen.updateSocietyDetail()
  await screen.updateSocietyDetail()
  const body = { Address: 'New Road', data: sent }
  expect(demo.getRequests('PUT main/society/:id')).toMatchObject([{ body }, { body }])
})

test('an address that is discarded while its save is pending is still saved and shown', async () => {
  const screen = await openScreen(ImageUploadController)
  screen.setEditedSociety({ ...screen.society.value!, address: 'New Road' })
  const releaseReply = demo.holdReplies('GET main/society/:id')
  const saving = screen.updateSocietyDetail()
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  closeTopmostView()
  await vi.advanceTimersByTimeAsync(2000)
  dialogs.at(-1)!.close({})
  await waitOneTurn()
  releaseReply()
  await waitUntilSettled(await saving)
  expect(demo.getBodies('PUT main/society/:id')).toMatchObject([{ Address: 'New Road' }])
  expect([screen.society.value?.address, hasUnsavedChanges()]).toEqual(['New Road', false])
})

test('changed details count as unsaved until the service has accepted them', async () => {
  const screen = await openScreen(ImageUploadController)
  screen.setEditedSociety({ ...screen.society.value!, name: 'Lakeview Two' })
  demo.setReply('PUT main/society/:id', refusal('No.'))
  await screen.updateSocietyDetail()
  expect(hasUnsavedChanges()).toBe(true)
  demo.setReply('PUT main/society/:id', (_call, usual) => usual())
  await screen.updateSocietyDetail()
  expect(hasUnsavedChanges()).toBe(false)
})
