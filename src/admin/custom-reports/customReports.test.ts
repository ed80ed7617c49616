import { refusal } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, getShownMessages } from '@/common/testing/harness'
import { CustomReportController } from './CustomReportController'
import { GenerateReportController } from './GenerateReportController'

test('a custom report needs a field, keeps the order in which fields were ticked, and stays open after a refusal', async () => {
  const screen = await openScreen(CustomReportController)
  screen.fillEditable(screen.reportDataForSociety.rows[0]!)
  await screen.addCustomReport()
  for (const field of ['email', 'name', 'flat_no', 'name', 'phone_no', 'phone_no', 'name']) screen.toggleField(field)
  const accept = demo.setReply('POST main/createcustomreport', refusal('Not now'))
  await screen.addCustomReport()
  expect([getShownMessages(), screen.page.view]).toEqual([
    ['warning: Please fill * fields', 'error: Not now'],
    'create',
  ])
  accept()
  await screen.addCustomReport()
  expect(demo.getRequests('POST main/createcustomreport')[1]!.body).toMatchObject({
    report_id: 1,
    select_field: ['email', 'name', 'flat_no'],
    order_by: [{ field: 'flat_no', order: 'asc' }],
  })
  expect(screen.page.view).toBe('read')
})

test('a report runs only when all its parameters have a value, and sends them in its address', async () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const screen = await openScreen(GenerateReportController)
  const parameters = { '@society_id': 'Integer', '@from_date': 'Date', '@unit_no_from': 'integer', '@note': 'String' }
  const parameter = JSON.stringify(
    Object.entries(parameters).map(([param_name, data_type]) => ({ param_name, data_type })),
  )
  screen.fillEditable({ name: 'Dues', parameter })
  const { param } = screen.editableObj!
  expect(param.map((one) => one.param_name_desc)).toEqual([undefined, 'From date', 'Unit no_from', 'Note'])
  ;[param[1]!.value, param[2]!.value, param[3]!.value] = ['', 0, '']
  screen.execute()
  expect([getShownMessages(), open.mock.calls]).toEqual([['warning: please fill * values'], []])

  param[1]!.value = '2025-03-01'
  screen.execute()
  const address = String(open.mock.calls[0]![0])
  expect(address).toMatch(/generatecustomreport\?param%5B0%5D.*=From\+date&.*&api-token=demo-token-1&user-id=1$/)
  const query = Object.fromEntries(new URLSearchParams(address.split('?')[1]))
  expect([0, 1, 2, 3].map((at) => query[`param[${at}][value]`])).toEqual(['12', '2025-03-01', '0', ''])
  expect([query.name, query.parameter]).toEqual([undefined, undefined])

  screen.page.close()
  screen.fillEditable({ name: 'Staff', parameter: '[{"param_name":"@society_id"}]' })
  expect([open.mock.calls.length, screen.page.view]).toEqual([2, 'read'])
})

test('a report is deleted only after the person confirms', async () => {
  const { deleteCustomReport, customreportDataForSociety: list } = await openScreen(GenerateReportController)
  const [first, ...others] = list.rows
  void deleteCustomReport(first!)
  await answerDialog()
  expect(demo.getRequests('POST main/deletcustomereport')).toEqual([])
  void deleteCustomReport(first!)
  await answerDialog({})
  expect(list.rows).toEqual(others)
})
