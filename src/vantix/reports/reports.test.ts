import { expect, test, vi } from 'vitest'
import { deepCopy } from '@/common/screen/deepCopy'
import { demo, expectLogged, startController, getShownMessages } from '@/common/testing/harness'
import { openSiteAs } from '../work-orders/testing/openSiteAs'
import { getComponentOptions, toOptionsChange } from './componentSettings'
import { ExportWOReportController } from './ExportWOReportController'
import { ReportsViewController } from './ReportsViewController'
import { ReportViewController } from './ReportViewController'

test.each([
  ['2026-04-01', 'c', []],
  ['2026-04-02', 'c', ['warning: Max 90 days report can be exported']],
  ['2025-12-31', 'c', ['warning: From date should be less than to date']],
  ['2026-01-01', '', ['warning: Kindly select any category']],
])(
  'an export from 1 January 2026 to %s of category "%s" shows the warnings %j',
  async (to, category_uuid, warnings) => {
    await openSiteAs('admin')
    const open = vi.spyOn(window, 'open').mockReturnValue(null)
    const exports = new ExportWOReportController()
    Object.assign(exports.form, { from: '2026-01-01', to, category_uuid })
    exports.downloadWorkOrdersByCategory()
    expect([getShownMessages(), open.mock.calls.length]).toEqual([warnings, 1 - warnings.length])
  },
)

test("a resource can't be added twice, and changing the kind of resource removes the resources and saves with a warning", async () => {
  await openSiteAs('admin')
  const list = await startController(new ReportsViewController())
  const report = await startController(new ReportViewController({ object: list.pages.allRows[0]! }))
  await report.addResource(2, { label: 'Again', value: String(report.getResources(2)[0]!.resource_no) })
  expect(getShownMessages()).toEqual(['warning: Already exists'])

  const before = report.editor.record.updated_at
  const component = report.components[2]!
  await report.changeComponent(2, toOptionsChange(component, { ...getComponentOptions(component), key: 'locations' }))
  expect(getShownMessages()).toContain('warning: Some Components are not yet configured properly.')
  const [body] = demo.getRequests('PUT main/customreport').map((call) => call.body)
  expect([Object.keys(body!), body!.data[2].option]).toEqual([
    ['id', 'name', 'data'],
    { key: 'locations', resources: [] },
  ])
  expect(report.editor.record.updated_at).not.toBe(before)
})

test("changes of two people in different components are merged, and a component that a colleague removed can't be removed again", async () => {
  await openSiteAs('admin')
  const list = await startController(new ReportsViewController())
  const [object] = list.pages.allRows
  const [mine, theirs] = [object!, deepCopy(object!)].map((one) => new ReportViewController({ object: one }))
  await theirs!.changeComponent(0, { heading: 'Power' })
  await mine!.changeComponent(1, { heading: 'Water' })
  expect(mine!.components.map(({ heading }) => heading).slice(0, 2)).toEqual(['Power', 'Water'])

  const kinds = mine!.components.map(({ disp_type }) => disp_type)
  await theirs!.removeComponent(0)
  await mine!.changeComponent(1, { heading: 'Tanks' })
  expect(mine!.components[0]).toMatchObject({ disp_type: kinds[1], heading: 'Tanks' })

  await theirs!.removeComponent(0)
  expectLogged(/Check the record/)
  await mine!.removeComponent(0)
  expect(mine!.components.map(({ disp_type }) => disp_type)).toEqual(kinds.slice(2))
})
