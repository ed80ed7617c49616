import { refusal } from '@demo/core/route'
import { NO_REPLY } from '@demo/createDemoSite'
import { expect, onTestFinished, test } from 'vitest'
import { answerDialog, demo, expectLogged, waitUntilSettled, started } from '@/common/testing/harness'
import { onSite } from '../api/testing/onSite'
import { loadSite } from '../frame/loadSite'
import { site } from '../frame/siteCaches'
import { COMMON, PPM_CONSTANT, STOCK_CONSTANT } from '../records/constants'
import type { PPMNode } from '../records/node'
import { AddFieldsCtrl, type FieldsOffer } from './AddFieldsCtrl'

const FIELD = 'form/v2/society/12/field'

const fieldNamed = (name: string) => site.allForms.ASSET_FORM!.mf[name]!

async function open(offer: Partial<FieldsOffer> = {}) {
  onSite('admin')
  await loadSite()
  const closedWith: unknown[] = []
  const close = (field?: { name: string }) => closedWith.push(field?.name)
  return { closedWith, dialog: new AddFieldsCtrl({ formType: 'ASSET_FORM', exFields: {}, ...offer }, close) }
}

test('a field that holds a value, be it zero or "off", cannot be attached over it', async () => {
  const exFields = { Make: 'Voltara', 'Run Hours': 0, 'Under Contract': false, Manuals: '' }
  const { dialog, closedWith } = await open({ exFields })
  for (const name of Object.keys(exFields)) {
    dialog.choose(fieldNamed(name))
    dialog.attach()
  }
  await waitUntilSettled()
  expect(closedWith).toEqual(['Manuals'])
})

test('a field that a later search hides is not attached', async () => {
  const { dialog, closedWith } = await open()
  dialog.choose(fieldNamed('Make'))
  dialog.search = 'photos'
  dialog.attach()
  expect([dialog.chosen, closedWith]).toEqual([undefined, []])
})

test('a new field starts blank whatever was chosen, survives a refusal, and then reaches the forms', async () => {
  const { dialog, closedWith } = await open()
  dialog.choose(fieldNamed('Run Hours'))
  dialog.newField()
  await dialog.createField()
  Object.assign(dialog.draft!, { col_name: 'Phase ', type: 'dropdown', option: ['Single', '', 'Three'] })

  const mend = demo.on(`POST ${FIELD}`, refusal('No.'))
  await dialog.createField()
  expect(closedWith).toEqual([])
  mend()
  await waitUntilSettled(await dialog.createField())

  const field = { name: 'Phase', col_name: 'Phase', type: 'dropdown', option: ['Single', 'Three'] }
  const body = { ...field, is_system: 0, is_enable: 1, form_type: 'ASSET_FORM', data: { tag: 'asset_common_property' } }
  expect(demo.sent(`POST ${FIELD}`).map((call) => call.body)).toEqual([body, body])
  expect(fieldNamed('Phase')).toMatchObject(field)
})

test('a new field whose answer was lost is in the list, so that nobody adds it twice', async () => {
  expectLogged(/unreachable/)
  const dialog = await started((await open()).dialog)
  dialog.newField()
  dialog.draft!.col_name = 'Phase'
  demo.on(`POST ${FIELD}`, (_, usual) => (usual(), NO_REPLY))
  await waitUntilSettled(await dialog.createField())
  expect(dialog.fields.filter(({ name }) => name === 'Phase')).toHaveLength(1)
})

test('a field of a form that another page made is changed too', async () => {
  const { dialog } = await open()
  onTestFinished(() => void (COMMON.FIELD = PPM_CONSTANT.FIELD))
  COMMON.FIELD = STOCK_CONSTANT.FIELD
  dialog.edit(fieldNamed('Condition'))
  dialog.draft!.col_name = 'State'
  await Promise.all([dialog.updateField(), answerDialog({})])
  expect(fieldNamed('Condition').col_name).toBe('State')
})

test('a changed field keeps its name, and shows nowhere before it is confirmed and stored', async () => {
  const { dialog } = await open()
  dialog.edit(fieldNamed('Condition'))
  Object.assign(dialog.draft!, { col_name: 'State', type: 'text' })
  await Promise.all([dialog.updateField(), answerDialog()])
  expect(fieldNamed('Condition').col_name).toBe('Condition')

  await Promise.all([dialog.updateField(), answerDialog({})])
  expect(fieldNamed('Condition')).toMatchObject({ col_name: 'State', type: 'text' })
  expect(demo.sent(`PUT ${FIELD}`).map(({ body }) => body.option)).toEqual([null])
})

test('a deleted field leaves the forms', async () => {
  const { dialog } = await open()
  dialog.choose(fieldNamed('Make'))
  await Promise.all([dialog.deleteField(), answerDialog({})])
  expect(fieldNamed('Make')).toBeUndefined()
})

test("saving a record's settings for one field keeps those of the others", async () => {
  const addTo = { _custom_field_config: '{"900":{"accessability":"Private"}}' } as PPMNode
  const { dialog } = await open({ addTo, onSaveObject: (change) => Object.assign(addTo, change) })
  for (const name of ['Make', 'Run Hours']) {
    dialog.edit(fieldNamed(name))
    dialog.settings.formula = name
    dialog.saveObject()
  }
  expect(addTo._custom_field_config).toEqual({
    900: { accessability: 'Private' },
    [fieldNamed('Make').id]: { formula: 'Make' },
    [fieldNamed('Run Hours').id]: { formula: 'Run Hours' },
  })
})
