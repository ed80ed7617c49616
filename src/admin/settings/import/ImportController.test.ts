import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { closeTopmostView, hasUnsavedChanges } from '@/common/ui/dialogs/backStack'
import { openScreen } from '@/admin/testing/openScreen'
import { ImportController } from './ImportController'

const IMPORT = 'POST form/v1/society/:site/importexceldata'
const createSpreadsheet = (name = 'Units.XLSX') => new File(['cells'], name)
const open = (query = '') => openScreen(ImportController, { path: `/import${query}` })

async function openAtMapping(name?: string) {
  const wizard = await open()
  wizard.setFiles(createSpreadsheet(name))
  await wizard.postExcelHeadingData()
  const map = (index: number, field?: number) =>
    wizard.selectField(index, field === undefined ? undefined : wizard.getModuleFieldList[field])
  return { wizard, map }
}

test.each([
  ['', 'Household Staff', false],
  ['?id=Nothing&hideModule=0', 'Household Staff', false],
  ['?id=Amc%20Import&hideModule=0', 'Amc Import', true],
])('with the address query "%s", the module %s is selected', async (query, name, isFixed) => {
  const wizard = await open(query)
  expect([wizard.selected?.name, wizard.hideModule]).toEqual([name, isFixed])
  expect(wizard.requiredValue).toHaveLength(1)
})

test("the wizard stays on the first step if the file is not a spreadsheet or the service can't read it", async () => {
  demo.setReply('POST form/v1/society/:site/excelheading', refusal('The sheet is empty.'))
  const { wizard } = await openAtMapping()
  expect([wizard.view, wizard.display]).toEqual(['import', { error: 'The sheet is empty.' }])
  wizard.setFiles(createSpreadsheet('xlsx.csv'))
  expect([wizard.file, getShownMessages()]).toEqual([undefined, ['warning: Accept only file .xls or .xlsx']])
})

test('the import sends only the last chosen field of each column, and then the wizard starts again', async () => {
  const { wizard, map } = await openAtMapping()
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

test('after a refused import, the errors are listed and the mapping stays until a file with other headings is chosen', async () => {
  const { wizard, map } = await openAtMapping()
  demo.setReply(IMPORT, { ...refusal('Not imported.'), data: { 3: 'No name.', 4: 'No name.', 9: ['Bad date.'] } })
  map(0, 0)
  await wizard.importData()
  expect(demo.getRequests(IMPORT)[0]!.body).not.toHaveProperty('action')
  expect(wizard.display.multiError).toEqual(['Not imported.', 'No name.', 'No name.', 'Bad date.'])
  expect(wizard.mapping).toEqual({ Name: 'name' })
  const uploadAgain = async () => {
    wizard.setFiles(createSpreadsheet())
    await wizard.postExcelHeadingData()
    return wizard.mapping
  }
  expect(await uploadAgain()).toEqual({ Name: 'name' })
  demo.setReply('POST form/v1/society/:site/excelheading', { status: 'success', data: ['Reference', 'Name'] })
  expect(await uploadAgain()).toEqual({})
})

test('the service can check whether a column fits its field', async () => {
  const { wizard, map } = await openAtMapping('errors.xls')
  map(1, 2)
  await wizard.validateField(1)
  const { body } = demo.getRequests('POST form/v1/society/:site/validatecolumndata')[0]!
  expect(body).toMatchObject({ column_name: 'Reference', field_id: '90102' })
  expect(wizard.display.multiError).toHaveLength(2)
})

test('Back opens the previous step and keeps the mapping, and leaving with a mapped column asks first', async () => {
  const { wizard, map } = await openAtMapping()
  map(0, 0)
  wizard.changeView('mapping')
  closeTopmostView()
  expect([wizard.view, wizard.mapping]).toEqual(['Add/update', { Name: 'name' }])
  closeTopmostView()
  expect([wizard.view, hasUnsavedChanges()]).toEqual(['import', true])
  closeTopmostView()
  await answerDialog({})
  expect([wizard.file, hasUnsavedChanges()]).toEqual([undefined, false])
})
