import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, onTestFinished, test } from 'vitest'
import { answerDialog, demo, expectLogged, waitUntilSettled, startController } from '@/common/testing/harness'
import { signInOnSite } from '../api/testing/signInOnSite'
import { loadSite } from '../frame/loadSite'
import { site } from '../frame/siteCaches'
import { COMMON, PPM_CONSTANT, STOCK_CONSTANT } from '../records/constants'
import type { PPMNode } from '../records/node'
import { AddFieldsCtrl, type FieldDialogProps } from './AddFieldsCtrl'

const FIELD = 'form/v2/society/12/field'

const getField = (name: string) => site.allForms.ASSET_FORM!.mf[name]!

async function openFieldDialog(props: Partial<FieldDialogProps> = {}) {
  signInOnSite('admin')
  await loadSite()
  const closedWith: unknown[] = []
  const close = (field?: { name: string }) => closedWith.push(field?.name)
  return { closedWith, dialog: new AddFieldsCtrl({ formType: 'ASSET_FORM', exFields: {}, ...props }, close) }
}

test('a field that has a value, even 0 or false, can not be added again', async () => {
  const exFields = { Make: 'Voltara', 'Run Hours': 0, 'Under Contract': false, Manuals: '' }
  const { dialog, closedWith } = await openFieldDialog({ exFields })
  for (const name of Object.keys(exFields)) {
    dialog.chooseField(getField(name))
    dialog.attachChosenField()
  }
  await waitUntilSettled()
  expect(closedWith).toEqual(['Manuals'])
})

test('a chosen field can not be added while a search hides it', async () => {
  const { dialog, closedWith } = await openFieldDialog()
  dialog.chooseField(getField('Make'))
  dialog.search = 'photos'
  dialog.attachChosenField()
  expect([dialog.chosenField, closedWith]).toEqual([undefined, []])
})

test('a new field starts empty, keeps its values after a refusal, and is then in the form', async () => {
  const { dialog, closedWith } = await openFieldDialog()
  dialog.chooseField(getField('Run Hours'))
  dialog.openEditorForNewField()
  await dialog.createField()
  Object.assign(dialog.draft!, { col_name: 'Phase ', type: 'dropdown', option: ['Single', '', 'Three'] })

  const restoreReply = demo.setReply(`POST ${FIELD}`, refusal('No.'))
  await dialog.createField()
  expect(closedWith).toEqual([])
  restoreReply()
  await waitUntilSettled(await dialog.createField())

  const field = { name: 'Phase', col_name: 'Phase', type: 'dropdown', option: ['Single', 'Three'] }
  const body = { ...field, is_system: 0, is_enable: 1, form_type: 'ASSET_FORM', data: { tag: 'asset_common_property' } }
  expect(demo.getRequests(`POST ${FIELD}`).map((call) => call.body)).toEqual([body, body])
  expect(getField('Phase')).toMatchObject(field)
})

test('a new field is in the list even if the response was lost, so that nobody adds it twice', async () => {
  expectLogged(/unreachable/)
  const dialog = await startController((await openFieldDialog()).dialog)
  dialog.openEditorForNewField()
  dialog.draft!.col_name = 'Phase'
  demo.setReply(`POST ${FIELD}`, (_, usual) => (usual(), NO_REPLY))
  await waitUntilSettled(await dialog.createField())
  expect(dialog.fields.filter(({ name }) => name === 'Phase')).toHaveLength(1)
})

test('a field that was created on another page can be changed', async () => {
  const { dialog } = await openFieldDialog()
  onTestFinished(() => void (COMMON.FIELD = PPM_CONSTANT.FIELD))
  COMMON.FIELD = STOCK_CONSTANT.FIELD
  dialog.openEditor(getField('Condition'))
  dialog.draft!.col_name = 'State'
  await Promise.all([dialog.updateField(), answerDialog({})])
  expect(getField('Condition').col_name).toBe('State')
})

test('a changed field keeps its name, and its changes are shown only when they are confirmed and saved', async () => {
  const { dialog } = await openFieldDialog()
  dialog.openEditor(getField('Condition'))
  Object.assign(dialog.draft!, { col_name: 'State', type: 'text' })
  await Promise.all([dialog.updateField(), answerDialog()])
  expect(getField('Condition').col_name).toBe('Condition')

  await Promise.all([dialog.updateField(), answerDialog({})])
  expect(getField('Condition')).toMatchObject({ col_name: 'State', type: 'text' })
  expect(demo.getRequests(`PUT ${FIELD}`).map(({ body }) => body.option)).toEqual([null])
})

test('a deleted field is no longer in the form', async () => {
  const { dialog } = await openFieldDialog()
  dialog.chooseField(getField('Make'))
  await Promise.all([dialog.deleteField(), answerDialog({})])
  expect(getField('Make')).toBeUndefined()
})

test("saving a record's settings for one field keeps the settings of other fields", async () => {
  const addTo = { _custom_field_config: '{"900":{"accessability":"Private"}}' } as PPMNode
  const { dialog } = await openFieldDialog({ addTo, onSaveObject: (change) => Object.assign(addTo, change) })
  for (const name of ['Make', 'Run Hours']) {
    dialog.openEditor(getField(name))
    dialog.settings.formula = name
    dialog.saveObject()
  }
  expect(addTo._custom_field_config).toEqual({
    900: { accessability: 'Private' },
    [getField('Make').id]: { formula: 'Make' },
    [getField('Run Hours').id]: { formula: 'Run Hours' },
  })
})
