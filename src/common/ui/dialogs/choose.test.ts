import { expect, test } from 'vitest'
import { startController } from '@/common/testing/harness'
import { ChooseController } from './ChooseController'

test('a search finds only the visible texts of a row, and "Select All" selects only the rows that were found', async () => {
  const list = [
    { id: 7101, unit: 'C-909', name: 'Anil' },
    { id: 7102, unit: 'A-101', name: 'Bina' },
    { id: 7103, unit: 'B-202', name: 'Chetan 101' },
  ]
  const options = { heading: '', list, label: (row: (typeof list)[0]) => row.unit, pick: 'many' } as const
  const picker = await startController(new ChooseController({ ...options, detail: ({ name }) => name }))
  picker.search = '101'
  picker.toggleSelectionAll()
  expect(picker.picked.map(({ unit }) => unit)).toEqual(['A-101', 'B-202'])
})
