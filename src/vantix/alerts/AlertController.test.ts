import { expect, test } from 'vitest'
import { answerDialog } from '@/common/testing/harness'
import { AlertController } from './AlertController'

test('the newest alert is first, and an edited one keeps its place', async () => {
  const list = new AlertController()
  for (const name of ['Pump', 'Lift']) await Promise.all([list.addAlert(), answerDialog({ name })])
  for (const edit of [{ name: 'Fire pump' }, undefined])
    await Promise.all([list.editAlert(list.alerts[1]!), answerDialog(edit)])
  expect(list.alerts.map(({ name }) => name)).toEqual(['Lift', 'Fire pump'])
})
