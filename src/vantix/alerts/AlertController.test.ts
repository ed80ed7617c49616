import { expect, test } from 'vitest'
import { answerDialog } from '@/common/testing/harness'
import { AlertController } from './AlertController'

test('a new alert is listed first, and an edited alert keeps its position', async () => {
  const list = new AlertController()
  for (const name of ['Pump', 'Lift']) await Promise.all([list.addAlert(), answerDialog({ name })])
  for (const edit of [{ name: 'Fire pump' }, undefined])
    await Promise.all([list.editAlert(list.alerts[1]!), answerDialog(edit)])
  expect(list.alerts.map(({ name }) => name)).toEqual(['Lift', 'Fire pump'])
})
