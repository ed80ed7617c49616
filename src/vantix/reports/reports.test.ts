import { expect, test, vi } from 'vitest'
import { deepCopy } from '@/common/screen/copy'
import { demo, expectLogged, started, told } from '@/common/testing/harness'
import { atSite } from '../work-orders/testing/atSite'
import { optionValuesOf, withOptions } from './components'
import { ExportWOReportController } from './ExportWOReportController'
import { ReportsViewController } from './ReportsViewController'
import { ReportViewController } from './ReportViewController'

test.each([
  ['2026-04-01', 'c', []],
  ['2026-04-02', 'c', ['warning: Max 90 days report can be exported']],
  ['2025-12-31', 'c', ['warning: From date should be less than to date']],
  ['2026-01-01', '', ['warning: Kindly select any category']],
])('an export from New Year to %s of category "%s" says %j', async (to, category_uuid, warnings) => {
  await atSite('admin')
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const exports = new ExportWOReportController()
  Object.assign(exports.form, { from: '2026-01-01', to, category_uuid })
  exports.downloadByPm()
  expect([told(), open.mock.calls.length]).toEqual([warnings, 1 - warnings.length])
})

test('a resource is listed once, and another kind of resource empties the list, which is saved with a warning', async () => {
  await atSite('admin')
  const list = await started(new ReportsViewController())
  const report = await started(new ReportViewController({ object: list.pages.allRows[0]! }))
  await report.addResource(2, { label: 'Again', value: String(report.resourcesOf(2)[0]!.resource_no) })
  expect(told()).toEqual(['warning: Already exists'])

  const before = report.editor.record.updated_at
  const component = report.components[2]!
  await report.change(2, withOptions(component, { ...optionValuesOf(component), key: 'locations' }))
  expect(told()).toContain('warning: Some Components are not yet configured properly.')
  const [body] = demo.sent('PUT main/customreport').map((call) => call.body)
  expect([Object.keys(body!), body!.data[2].option]).toEqual([
    ['id', 'name', 'data'],
    { key: 'locations', resources: [] },
  ])
  expect(report.editor.record.updated_at).not.toBe(before)
})

test("a component keeps what a colleague has changed in another, and isn't removed in its place", async () => {
  await atSite('admin')
  const list = await started(new ReportsViewController())
  const [object] = list.pages.allRows
  const [mine, theirs] = [object!, deepCopy(object!)].map((one) => new ReportViewController({ object: one }))
  await theirs!.change(0, { heading: 'Power' })
  await mine!.change(1, { heading: 'Water' })
  expect(mine!.components.map(({ heading }) => heading).slice(0, 2)).toEqual(['Power', 'Water'])

  const kinds = mine!.components.map(({ disp_type }) => disp_type)
  await theirs!.removeComponent(0)
  await mine!.change(1, { heading: 'Tanks' })
  expect(mine!.components[0]).toMatchObject({ disp_type: kinds[1], heading: 'Tanks' })

  await theirs!.removeComponent(0)
  expectLogged(/Look at it again/)
  await mine!.removeComponent(0)
  expect(mine!.components.map(({ disp_type }) => disp_type)).toEqual(kinds.slice(2))
})
