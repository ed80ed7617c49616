import { expect, test } from 'vitest'
import { signInOnSite } from '../api/testing/signInOnSite'
import { loadSite } from '../frame/loadSite'
import { TableSetupController } from './TableSetupController'

test("a column is only shown with a label, can be hidden and chosen again, and the name column can't be hidden", () => {
  const setup = new TableSetupController(['name', 'Make', 'Model'])
  setup.chooseColumn('Make')
  setup.newColumn.label = ' '
  setup.showColumn()
  expect(setup.hiddenColumnNames).toEqual(['Make', 'Model'])

  Object.assign(setup.newColumn, { label: 'Maker', sortable: false })
  setup.showColumn()
  expect([setup.hiddenColumnNames, setup.shownColumns[1], setup.newColumn]).toMatchObject([
    ['Model'],
    { label: 'Maker', sortable: false },
    { name: '', sortable: true },
  ])

  setup.shownColumns.forEach(setup.hideColumn)
  expect(setup.hiddenColumnNames).toEqual(['Make', 'Model'])
})

test('a form field can be chosen only until it is a column', async () => {
  signInOnSite('admin')
  await loadSite()
  const setup = new TableSetupController(['name'])
  const countRunHoursChoices = () => setup.fieldChoices.filter(({ label }) => label.startsWith('Run Hours')).length
  expect(countRunHoursChoices()).toBe(1)
  setup.chosenFieldKey = 'Run Hours'
  setup.addExistingField()
  expect([countRunHoursChoices(), setup.shownColumns.at(-1)?.label]).toEqual([0, 'Run Hours'])
})
