import { refusal } from '@demo/core/route'
import { expect, onTestFinished, test, vi } from 'vitest'
import { h, ref, render } from 'vue'
import type { ApiReply } from '@/common/http/reply'
import { globalCons } from '@/common/society/globalCons'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, getShownMessages } from '@/common/testing/harness'
import { openShell } from '../testing/openScreen'
import { importSheet } from './importSheet'
import PlanSelect from './PlanSelect.vue'

const createSheet = (name: string) => ({ file: new File([''], name) })

test.each([
  ['units.xlsx.pdf', undefined, 'warning: Please select excel file only!'],
  ['units.xls', ['csv'], 'warning: Please select csv file only (.csv)'],
  ['declined.xls', undefined, undefined],
])('%s is not sent', async (name, extensions, warning) => {
  const upload = vi.fn()
  const imported = importSheet({ heading: 'Units', extensions, upload, confirm: () => false })
  await answerDialog(createSheet(name))
  expect(getShownMessages()[0]).toBe(warning)
  await answerDialog()
  expect([await imported, upload.mock.calls]).toEqual([undefined, []])
})

test('the dialog shows why a sheet was refused, until another sheet is accepted', async () => {
  const replies: ApiReply[] = [
    { status: 'error', message: 'Not imported', data: ['Row 2: no unit'] },
    { status: 'success', message: 'Imported', data: ['A-101 added'] },
  ]
  const imported = importSheet({ heading: 'Units', upload: async () => replies.shift()! })
  await answerDialog(createSheet('units.final.XLSX'))
  expect([getShownMessages(), getTopmostDialogProps()?.heading]).toEqual([
    ['error: Not imported\nRow 2: no unit'],
    'Units',
  ])
  await answerDialog(createSheet('units.xls'))
  expect([getShownMessages(), (await imported)?.message]).toEqual([['success: Imported\nA-101 added'], 'Imported'])
})

test('after a confirmed import, the message shows the result, not the question', async () => {
  const confirmedReply = { status: 'success', message: 'Imported', data: ['A-101 added', 'A-102 added'] } as const
  const imported = importSheet({
    heading: 'Units',
    upload: async () => ({ status: 'warning', message: 'Columns', data: { invalidColumn: ['foo', 'bar'] } }),
    sendOptions: { confirmedRequest: { question: (reply) => reply.message, request: async () => confirmedReply } },
  })
  void answerDialog(createSheet('units.xls'))
  await waitUntilSettled()
  await answerDialog({})
  expect([getShownMessages(), await imported]).toEqual([
    ['success: Imported\nA-101 added\nA-102 added'],
    confirmedReply,
  ])
})

test("when the unit changes, a plan that the new unit doesn't have is no longer selected", async () => {
  await openShell()
  const plans = [1, 2, 3].map((id) => ({ id, name: `Plan ${id}` }))
  globalCons.bill_types = plans as typeof globalCons.bill_types
  const [unit, plan, host] = [ref<string>(), ref<number | undefined>(2), document.createElement('div')]
  const setPlan = (id: unknown) => (plan.value = id as number)
  render(
    h(() => h(PlanSelect, { unitNumber: unit.value, modelValue: plan.value, 'onUpdate:modelValue': setPlan })),
    host,
  )
  onTestFinished(() => render(null, host))

  for (const [number, reply, chosen, text] of [
    ['A-1', { data: ['2', '3'] }, 2, 'Plan 2Plan 3'],
    ['A-2', { data: [1, 9] }, 1, 'Plan 1'],
    ['A-3', refusal('Not now'), undefined, 'Not now'],
  ] as const) {
    demo.setReply('GET main/12/billtypeidsbyunit', reply)
    unit.value = number
    await waitUntilSettled()
    expect([plan.value, host.textContent]).toEqual([chosen, expect.stringContaining(text)])
  }
})
