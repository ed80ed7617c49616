import { refusal } from '@demo/core/route'
import { planMapsOf, templatesOf } from '@demo/templates/samples'
import { expect, test, vi } from 'vitest'
import { globalCons } from '@/common/society/globalCons'
import { answerDialog, demo, waitUntilSettled, getTopmostDialogProps, startController, getShownMessages } from '@/common/testing/harness'
import { openScreen, openShell } from '@/admin/testing/openScreen'
import { EditTemplateController } from './EditTemplateController'
import { TemplateFormController } from './TemplateFormController'

const open = () => openScreen(EditTemplateController)

test("a plan's map is added, changed and removed by the verb that each needs, and only when confirmed", async () => {
  const { plans } = await open()
  const entry = () => plans.entryOf(globalCons.bill_types![1]!, 'BILL_DUE_SMS')
  async function choose(template_id: number | string, answer?: object) {
    void plans.templateMapping({ ...entry(), template_id })
    await answerDialog(answer)
    return entry().template_id
  }
  expect([await choose(4), await choose(4, {}), await choose(5, {}), await choose('null', {})]).toEqual([
    'null',
    4,
    5,
    'null',
  ])

  const writes = demo.requests.filter(({ path, method }) => path === 'main/template' && method !== 'GET')
  expect(writes.map(({ method }) => method)).toEqual(['PUT', 'POST', 'DELETE'])
  const added = { id: null, name: 'Electricity', action: 'BILL_DUE_SMS', sub_action: 2, template_id: 4, is_working: 0 }
  expect(writes[0]!.body).toEqual(added)

  demo.on('PUT main/template', refusal('The plan is closed'))
  await choose(4, {})
  expect(getShownMessages()).toEqual(['error: The plan is closed'])
})

test('a receipt is mapped to the chosen plan, and the default removes that map', async () => {
  const screen = await open()
  const { actions } = screen
  await screen.show('PAYMENT_RECEIPT_FORMAT')
  await actions.mapTemplateWithPlan(8)
  expect(getShownMessages()).toEqual(['warning: Please select bill plan!'])

  actions.selectedBillType = 2
  void actions.mapTemplateWithPlan(8)
  await answerDialog({})
  expect([actions.selectedAction, actions.rows.map(({ plan }) => plan)]).toEqual([8, ['Maintenance', 'Electricity']])

  void actions.mapTemplateWithPlan('DEFAULT')
  await answerDialog({})
  expect(demo.sent('DELETE message/v1/templateactionmap/delete/byparam')).toMatchObject([
    { body: { action: 2, sub_action: 'PAYMENT', society_id: screen.loggedinUser.societyId } },
  ])
  expect([actions.selectedAction, actions.rows.length]).toEqual(['DEFAULT', 1])
})

test("a shared template is overwritten only after a warning; its clone is the society's own, and is listed", async () => {
  const screen = await open()
  const shared = screen.listedOfType.at(-1)!
  const saving = screen.form.submitTemplateForm({ ...shared, body: 'Mine' })
  await answerDialog()
  expect([await saving, demo.sent('PUT message/v1/template/:id')]).toEqual([false, []])

  await screen.form.cloneTemplate(shared)
  await waitUntilSettled()
  const clone = screen.listedOfType.find(({ name }) => name === `${shared.name}_Copy`)
  expect(clone).toMatchObject({ is_default: 0, customer_id: screen.loggedinUser.societyId, body: shared.body })
  expect(shared).toMatchObject({ is_default: 1, customer_id: 0 })
})

test('a new subject leaves the body that a colleague has written since, and a map the one that is there by now', async () => {
  const { form, pages, plans } = await open()
  const template = pages.rows[0]!
  const entry = plans.entryOf(globalCons.bill_types![1]!, 'BILL_DUE_SMS')
  templatesOf(demo.site)[0]!.body = 'Theirs'
  planMapsOf(demo.site).push({ ...entry, id: 9, template_id: 4 })

  await form.submitTemplateForm({ ...template, subject: 'Mine' }, template)
  expect(templatesOf(demo.site)[0]).toMatchObject({ subject: 'Mine', body: 'Theirs' })
  void plans.templateMapping({ ...entry, template_id: 5 })
  await answerDialog({})
  expect(demo.bodies('POST main/template')).toMatchObject([{ id: 9, template_id: 5 }])
})

test("another page opens a plan's format from any page of the list, and hears of an update only", async () => {
  await openShell()
  const succF = vi.fn()
  const form = await startController(new TemplateFormController({ succF }))
  void form.openTemplateEdit(2)
  await waitUntilSettled()
  expect(demo.sent('GET message/v1/templates').map(({ query }) => query.page_no)).toEqual(['1', '2'])
  const template = getTopmostDialogProps()!.template as object
  expect(template).toMatchObject({ name: 'Electricity bill' })

  await form.submitTemplateForm({ name: 'New', type: 'SMS' })
  await form.submitTemplateForm({ ...template, subject: 'Power' })
  demo.on('PUT message/v1/template/:id', refusal('Too long'))
  expect(await form.submitTemplateForm(template)).toBe(false)
  expect(succF.mock.calls).toEqual([[{ ...template, subject: 'Power' }]])
})
