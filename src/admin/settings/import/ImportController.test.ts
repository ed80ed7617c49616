import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { closeTopmost, hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { openScreen } from '@/admin/testing/openScreen'
import { ImportController } from './ImportController'

const IMPORT = 'POST form/v1/society/:site/importexceldata'
const sheet = (name = 'Units.XLSX') => new File(['cells'], name)
const open = (query = '') => openScreen(ImportController, { path: `/import${query}` })

async function atMapping(name?: string) {
  const wizard = await open()
  wizard.setFiles(sheet(name))
  await wizard.postExcelHeadingData()
  const map = (index: number, field?: number) =>
    wizard.selectField(index, field === undefined ? undefined : wizard.getModuleFieldList[field])
  return { wizard, map }
}

test.each([
  ['', 'Household Staff', false],
  ['?id=Nothing&hideModule=0', 'Household Staff', false],
  ['?id=Amc%20Import&hideModule=0', 'Amc Import', true],
])('opened with "%s", the module is %s', async (query, name, isFixed) => {
  const wizard = await open(query)
  expect([wizard.selected?.name, wizard.hideModule]).toEqual([name, isFixed])
  expect(wizard.requiredValue).toHaveLength(1)
})

test('a file that is no spreadsheet, or that the service cannot read, stays on the first step', async () => {
  demo.setReply('POST form/v1/society/:site/excelheading', refusal('The sheet is empty.'))
  const { wizard } = await atMapping()
  expect([wizard.view, wizard.display]).toEqual(['import', { error: 'The sheet is empty.' }])
  wizard.setFiles(sheet('xlsx.csv'))
  expect([wizard.file, getShownMessages()]).toEqual([undefined, ['warning: Accept only file .xls or .xlsx']])
})

test('only the last choice of a heading is sent, a cleared one is not, and the wizard starts over', async () => {
  const { wizard, map } = await atMapping()
  wizard.action('Both')
  wizard.updateField('mobile')
  map(0, 2)
  map(0, 0)
  map(1, 1)
  map(1)
  void wizard.checkMappedUnmappedCount()
  await waitUntilSettled()
  expect(getTopmostDialogProps()?.heading).toBe('4 fields are not mapped')
  await answerDialog({})
  expect(demo.getBodies(IMPORT)).toMatchObject([
    { mapping: '{"Name":"name"}', module_id: '901', update_by: 'mobile', action: '3' },
  ])
  expect(getShownMessages()).toEqual(['success: The file has been imported.'])
  expect(wizard).toMatchObject({ view: 'import', file: undefined, actionData: undefined, update_name: '' })
})

test('a refused sheet lists its faults and keeps the mapping, until one with other headings takes its place', async () => {
  const { wizard, map } = await atMapping()
  demo.setReply(IMPORT, { ...refusal('Not imported.'), data: { 3: 'No name.', 4: 'No name.', 9: ['Bad date.'] } })
  map(0, 0)
  await wizard.importData()
  expect(demo.getRequests(IMPORT)[0]!.body).not.toHaveProperty('action')
  expect(wizard.display.multiError).toEqual(['Not imported.', 'No name.', 'No name.', 'Bad date.'])
  expect(wizard.mapping).toEqual({ Name: 'name' })
  const choose = async () => {
    wizard.setFiles(sheet())
    await wizard.postExcelHeadingData()
    return wizard.mapping
  }
  expect(await choose()).toEqual({ Name: 'name' })
  demo.setReply('POST form/v1/society/:site/excelheading', { status: 'success', data: ['Reference', 'Name'] })
  expect(await choose()).toEqual({})
})

test('a column is tested against its field', async () => {
  const { wizard, map } = await atMapping('errors.xls')
  map(1, 2)
  await wizard.validateField(1)
  const { body } = demo.getRequests('POST form/v1/society/:site/validatecolumndata')[0]!
  expect(body).toMatchObject({ column_name: 'Reference', field_id: '90102' })
  expect(wizard.display.multiError).toHaveLength(2)
})

test('Back goes one step back and keeps the mapping; leaving with a column chosen asks first', async () => {
  const { wizard, map } = await atMapping()
  map(0, 0)
  wizard.changeView('mapping')
  closeTopmost()
  expect([wizard.view, wizard.mapping]).toEqual(['Add/update', { Name: 'name' }])
  closeTopmost()
  expect([wizard.view, hasUnsavedChanges()]).toEqual(['import', true])
  closeTopmost()
  await answerDialog({})
  expect([wizard.file, hasUnsavedChanges()]).toEqual([undefined, false])
})
