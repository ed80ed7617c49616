/*
 * Adds a mapping through the prompt on the demo site, then checks the posted body and the names
 * shown for the new row.
 */
import { expect, test } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo } from '@/common/testing/harness'
import { MappingsController } from './MappingsController'

test('a mapping needs users to notify, is sent with their ids and listed with their names', async () => {
  const mappings = await openScreen(MappingsController)
  const form = { complaint_category_id: 201, complaint_subcategory_id: 301, level: 2, name: 'Floods' }
  void mappings.addEscalationMapping()
  // The empty user list fails the check, so the same prompt stays open for the next answer and
  // nothing is posted yet.
  await answerDialog({ ...form, notify: [] })
  await answerDialog({ ...form, notify: [2, 1] })

  const sent = demo.requests.filter(({ method }) => method === 'POST').map(({ body }) => body)
  expect(sent).toEqual([{ ...form, notify: [2, 1], type: 'NOT_CLOSED' }])
  const row = mappings.escLevelList.rows.find(({ name }) => name === 'Floods')!
  expect([mappings.getSubNatureName(row), mappings.formatNotifiedUsers(row)]).toEqual([
    'Leaking tap',
    'Vikram Rao, Meera Nair',
  ])
})
