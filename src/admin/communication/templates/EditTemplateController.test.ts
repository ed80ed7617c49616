import { refusal } from '@demo/core/route'
import { getPlanTemplateLinks, getTemplates } from '@demo/templates/samples'
import { expect, test, vi } from 'vitest'
import { globalCons } from '@/common/society/globalCons'
import {
  answerDialog,
  demo,
  waitUntilSettled,
  getTopmostDialogProps,
  startController,
  getShownMessages,
} from '@/common/testing/harness'
import { openScreen, openShell } from '@/admin/testing/openScreen'
import { EditTemplateController } from './EditTemplateController'
import { TemplateFormController } from './TemplateFormController'

const openTemplateScreen = () => openScreen(EditTemplateController)

test("a plan's template is added, changed and removed with the right HTTP method, but only after the person has confirmed", async () => {
  const { planTemplates } = await openTemplateScreen()
  const entry = () => planTemplates.createPlanTemplateLink(globalCons.bill_types![1]!, 'BILL_DUE_SMS')
  async function chooseTemplate(template_id: number | string, answer?: object) {
    void planTemplates.templateMapping({ ...entry(), template_id })
    await answerDialog(answer)
    return entry().template_id
  }
  expect([
    await chooseTemplate(4),
    await chooseTemplate(4, {}),
    await chooseTemplate(5, {}),
    await chooseTemplate('null', {}),
  ]).toEqual(['null', 4, 5, 'null'])

  const writes = demo.requests.filter(({ path, method }) => path === 'main/template' && method !== 'GET')
  expect(writes.map(({ method }) => method)).toEqual(['PUT', 'POST', 'DELETE'])
  const added = { id: null, name: 'Electricity', action: 'BILL_DUE_SMS', sub_action: 2, template_id: 4, is_working: 0 }
  expect(writes[0]!.body).toEqual(added)

  demo.setReply('PUT main/template', refusal('The plan is closed'))
  await chooseTemplate(4, {})
  expect(getShownMessages()).toEqual(['error: The plan is closed'])
})

test('the chosen plan gets a template for receipts, and choosing the default removes it', async () => {
  const screen = await openTemplateScreen()
  const { documentTemplates } = screen
  await screen.showSection('PAYMENT_RECEIPT_FORMAT')
  await documentTemplates.mapTemplateWithPlan(8)
  expect(getShownMessages()).toEqual(['warning: Please select bill plan!'])

  documentTemplates.selectedBillType = 2
  void documentTemplates.mapTemplateWithPlan(8)
  await answerDialog({})
  expect([documentTemplates.selectedAction, documentTemplates.rows.map(({ plan }) => plan)]).toEqual([
    8,
    ['Maintenance', 'Electricity'],
  ])

  void documentTemplates.mapTemplateWithPlan('DEFAULT')
  await answerDialog({})
  expect(demo.getRequests('DELETE message/v1/templateactionmap/delete/byparam')).toMatchObject([
    { body: { action: 2, sub_action: 'PAYMENT', society_id: screen.loggedinUser.societyId } },
  ])
  expect([documentTemplates.selectedAction, documentTemplates.rows.length]).toEqual(['DEFAULT', 1])
})

test('a shared template is overwritten only after a warning, and its clone belongs to the society and is listed', async () => {
  const screen = await openTemplateScreen()
  const shared = screen.templatesOfChosenType.at(-1)!
  const saving = screen.templateForm.submitTemplateForm({ ...shared, body: 'Mine' })
  await answerDialog()
  expect([await saving, demo.getRequests('PUT message/v1/template/:id')]).toEqual([false, []])

  await screen.templateForm.cloneTemplate(shared)
  await waitUntilSettled()
  const clone = screen.templatesOfChosenType.find(({ name }) => name === `${shared.name}_Copy`)
  expect(clone).toMatchObject({ is_default: 0, customer_id: screen.loggedinUser.societyId, body: shared.body })
  expect(shared).toMatchObject({ is_default: 1, customer_id: 0 })
})

test("saving a new subject or a plan's template keeps what a colleague has stored meanwhile", async () => {
  const { templateForm, templatePages, planTemplates } = await openTemplateScreen()
  const template = templatePages.rows[0]!
  const entry = planTemplates.createPlanTemplateLink(globalCons.bill_types![1]!, 'BILL_DUE_SMS')
  getTemplates(demo.site)[0]!.body = 'Theirs'
  getPlanTemplateLinks(demo.site).push({ ...entry, id: 9, template_id: 4 })

  await templateForm.submitTemplateForm({ ...template, subject: 'Mine' }, template)
  expect(getTemplates(demo.site)[0]).toMatchObject({ subject: 'Mine', body: 'Theirs' })
  void planTemplates.templateMapping({ ...entry, template_id: 5 })
  await answerDialog({})
  expect(demo.getBodies('POST main/template')).toMatchObject([{ id: 9, template_id: 5 }])
})

test("a plan's bill format is found on any page of the template list, and `succF` is called only after an update", async () => {
  await openShell()
  const succF = vi.fn()
  const form = await startController(new TemplateFormController({ succF }))
  void form.openTemplateEdit(2)
  await waitUntilSettled()
  expect(demo.getRequests('GET message/v1/templates').map(({ query }) => query.page_no)).toEqual(['1', '2'])
  const template = getTopmostDialogProps()!.template as object
  expect(template).toMatchObject({ name: 'Electricity bill' })

  await form.submitTemplateForm({ name: 'New', type: 'SMS' })
  await form.submitTemplateForm({ ...template, subject: 'Power' })
  demo.setReply('PUT message/v1/template/:id', refusal('Too long'))
  expect(await form.submitTemplateForm(template)).toBe(false)
  expect(succF.mock.calls).toEqual([[{ ...template, subject: 'Power' }]])
})
