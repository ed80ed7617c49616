import { expect, test } from 'vitest'
import { demo, startController } from '@/common/testing/harness'
import { openSiteAs } from '../work-orders/testing/openSiteAs'
import { LinkedPmsController } from './LinkedPmsController'

test("an escalation matrix's PMs are linked, searched and unlinked", async () => {
  await openSiteAs('admin')
  const object = demo.site.graph.getByName('ESCALATION', 'Critical equipment')
  const viewData = { type: 'escalation', showSelectBox: true } as const
  const list = await startController(new LinkedPmsController({ object, viewData, search: 'transformer' }))
  expect(list.rows).toEqual([])

  list.chosenPmUuid = list.pmChoices.find(({ label }) =>
    label.startsWith('Test the transformer oil [ Transformer : '),
  )?.value
  await list.associatePm()
  expect([list.chosenPmUuid, ...list.rows.map(({ pm }) => pm.Name)]).toEqual([undefined, 'Test the transformer oil'])

  await list.dissociatePm(list.rows[0]!)
  expect(list.rows).toEqual([])
})
