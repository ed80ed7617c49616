import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { demo } from '@/common/testing/harness'
import { hasChanges } from '@/common/ui/dialogs/backStack'
import { ImageUploadController } from './ImageUploadController'

test.each([
  ['{"motto":"Say \\"yes\\""}', '{"motto":"Say \\"yes\\""}'],
  ['{\\"logo\\":\\"a.png\\"}', '{"logo":"a.png"}'],
  ['{broken', '{broken'],
])('the settings %s go back whole, also after a refusal', async (data, sent) => {
  demo.on('GET main/society/:id', { id: 12, name: 'Lakeview', Address: 'Old Road', data })
  demo.on('PUT main/society/:id', refusal('No.'))
  const screen = await openScreen(ImageUploadController)
  screen.edit({ ...screen.society.value!, address: 'New Road' })
  await screen.updateSocietyDetail()
  await screen.updateSocietyDetail()
  const body = { Address: 'New Road', data: sent }
  expect(demo.sent('PUT main/society/:id')).toMatchObject([{ body }, { body }])
})

test('changed details are asked about until they are saved', async () => {
  const screen = await openScreen(ImageUploadController)
  screen.edit({ ...screen.society.value!, name: 'Lakeview Two' })
  demo.on('PUT main/society/:id', refusal('No.'))
  await screen.updateSocietyDetail()
  expect(hasChanges()).toBe(true)
  demo.on('PUT main/society/:id', (_call, usual) => usual())
  await screen.updateSocietyDetail()
  expect(hasChanges()).toBe(false)
})
