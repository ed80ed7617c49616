import { refusal } from '@demo/core/route'
import { LAKEVIEW_UUID } from '@demo/maintenance/sites'
import { expect, test } from 'vitest'
import { answerDialog, demo, startController, getShownMessages } from '@/common/testing/harness'
import { signInOnSite } from '../api/testing/signInOnSite'
import { EscalationController } from './EscalationController'
import { EscalationLevelController } from './EscalationLevelController'
import { EscalationsController } from './EscalationsController'

async function openEscalation(name = 'Critical equipment') {
  signInOnSite('admin')
  const list = await startController(new EscalationsController())
  const escalation = list.pages.allRows.find(({ Name }) => Name === name)!
  const matrix = await startController(new EscalationController({ escalation, onSaved: list.updateListedRecord }))
  return { list, matrix, escalation }
}

const getSavedLevels = () => demo.getBodies('PUT ppm/v3/escalation/level')

test('a new matrix is inactive, and the list shows a changed switch only after the service has accepted it', async () => {
  const { list, matrix, escalation } = await openEscalation()
  void list.openAddDialog()
  await answerDialog({ Name: 'Lifts', type: 'AMC' })
  expect(list.pages.allRows.at(-1)).toMatchObject({ Name: 'Lifts', type: 'AMC', active: false })

  const isActive = () => list.pages.allRows.find(({ uuid }) => uuid === escalation.uuid)!.active
  const restoreReply = demo.setReply('PUT ppm/v3/escalation', refusal('No.'))
  await matrix.editor.saveThenShowEdits({ active: false })
  expect(isActive()).toBe(true)
  restoreReply()
  await matrix.editor.saveThenShowEdits({ active: false })
  expect(isActive()).toBe(false)
})

test('a new level gets the next number even after a colleague added one, a double click adds one level, and a sixth is refused', async () => {
  const { matrix, escalation } = await openEscalation()
  const { graph } = demo.site
  graph.add('ESCALATION_LEVEL', LAKEVIEW_UUID, { escalation_uuid: escalation.uuid, level: 4, Name: 'Owner' })
  await Promise.all([matrix.addLevel(), matrix.addLevel()])
  await matrix.addLevel()
  expect(demo.getBodies('POST ppm/v3/escalation/level')).toMatchObject([{ level: 5, Name: 'Level 5', delay: '60' }])
  expect(getShownMessages()).toContain('warning: Maximum 5 levels are allowed')
})

test('no level can be added while the list of levels could not be loaded', async () => {
  demo.setReply('GET ppm/v3/escalation/levels', refusal('No.'))
  await (await openEscalation()).matrix.addLevel()
  expect(demo.getRequests('POST ppm/v3/escalation/level')).toEqual([])
})

test('after a level was deleted, the following levels are renumbered', async () => {
  const { matrix } = await openEscalation()
  await matrix.addLevel()
  void matrix.deleteLevel(matrix.levels.allRows[1]!)
  await answerDialog({})
  expect(getSavedLevels().map(({ level }) => level)).toEqual([2, 3])
  expect(matrix.levels.allRows.map(({ level, Name }) => `${level} ${Name}`)).toEqual([
    '1 Supervisor',
    '2 Head office',
    '3 Level 4',
  ])
})

test('a level contains each user only once, and sends null when the last user was removed', async () => {
  const level = (await openEscalation()).matrix.levels.allRows[1]!
  const controller = new EscalationLevelController(level)
  await Promise.all([
    controller.addUser(7),
    controller.addUser(7),
    controller.addUser(undefined),
    controller.removeUser(1),
    controller.removeUser(7),
  ])
  expect(getSavedLevels().map(({ user_ids }) => user_ids)).toEqual([[1, 7], [7], null])
})

test('a delay is a preset or entered minutes, and choosing "Custom" clears it', async () => {
  const level = (await openEscalation()).matrix.levels.allRows[0]!
  const getPreset = (delay: string) => new EscalationLevelController({ ...level, delay }).presetMinutes
  expect(['60', '45', ''].map(getPreset)).toEqual(['60', '', ''])

  const controller = new EscalationLevelController(level)
  await controller.saveSelectedDelay('')
  await controller.editor.save({ delay: '30' })
  expect([controller.presetMinutes, ...getSavedLevels().map(({ delay }) => delay)]).toEqual(['', '', '30'])
})
