import { expect, test } from 'vitest'
import { signInOnSite } from '../api/testing/onSite'
import { loadSite } from '../frame/loadSite'
import { TableSetupController } from './TableSetupController'

test('a column needs a label, is offered again once hidden, and the name always stays', () => {
  const setup = new TableSetupController(['name', 'Make', 'Model'])
  setup.choose('Make')
  setup.draft.label = ' '
  setup.showColumn()
  expect(setup.hidden).toEqual(['Make', 'Model'])

  Object.assign(setup.draft, { label: 'Maker', sortable: false })
  setup.showColumn()
  expect([setup.hidden, setup.shown[1], setup.draft]).toMatchObject([
    ['Model'],
    { label: 'Maker', sortable: false },
    { name: '', sortable: true },
  ])

  setup.shown.forEach(setup.hideColumn)
  expect(setup.hidden).toEqual(['Make', 'Model'])
})

test('a form field is offered once, until it is a column', async () => {
  signInOnSite('admin')
  await loadSite()
  const setup = new TableSetupController(['name'])
  const offers = () => setup.fields.filter(({ label }) => label.startsWith('Run Hours')).length
  expect(offers()).toBe(1)
  setup.chosenField = 'Run Hours'
  setup.addExistingField()
  expect([offers(), setup.shown.at(-1)?.label]).toEqual([0, 'Run Hours'])
})
