import { refusal, success } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, waitUntilSettled, startController, getShownMessages } from '@/common/testing/harness'
import { SetUpSteps } from '@/admin/blocks/SetUpSteps'
import { openScreen } from '@/admin/testing/openScreen'
import { BillingDemoController } from './BillingDemoController'
import { FormatStepController } from './FormatStepController'
import { PlanStepController } from './PlanStepController'
import { PreviewStepController } from './PreviewStepController'

const ADD_PLAN = 'POST main/12/addBillType'
const PREVIEW = 'POST main/generatePreviewBillsByUsers'
const MAINTENANCE = { id: 1, code: 'CAM', name: 'Maintenance' }

const openWizard = () => openScreen(BillingDemoController, { path: '/billing-service' })

async function openPlanStep(name: string) {
  const wizard = await openWizard()
  const step = new PlanStepController(wizard)
  step.selectedPlan = step.planTypes.find((type) => type.name === name)
  return { wizard, step }
}

test('other screens ignore a set-up until its plan exists, and the wizard reopens at the last step', async () => {
  const { wizard, step } = await openPlanStep('Water')
  expect(new SetUpSteps(wizard.shell, '3').steps).toEqual([])
  await Promise.all([step.addBills(), step.addBills()])
  const body = { name: 'Water', chargeIds: [], display_order: 1, bt_type: 'OTHER' }
  expect(demo.getRequests(ADD_PLAN)).toMatchObject([{ body }])
  expect(await openWizard()).toMatchObject({
    billPlan: { id: demo.site.society.billTypes.at(-1)!.id, name: 'Water' },
    billingSetUp: { currentStep: { id: '2' } },
  })
})

test('the wizard stays in step 1 if the plan is refused, and finds the new plan by name if the reply lacks it', async () => {
  const { wizard, step } = await openPlanStep('Maintenance')
  await step.addBills()
  expect([getShownMessages(), wizard.billingSetUp.currentStep?.id]).toEqual([
    ['error: A bill plan of this name exists.'],
    '1',
  ])

  demo.setReply(ADD_PLAN, success(undefined))
  step.selectedPlan = step.planTypes[1]
  await step.addBills()
  expect(wizard.billPlan).toMatchObject({ id: 2, name: 'Electricity' })
})

test('a custom type of plan needs an unused name, regardless of upper and lower case', async () => {
  const { step } = await openPlanStep('')
  expect([step.addRestBillPlan('water'), step.addRestBillPlan('Parking')]).toEqual([false, true])
  expect(getShownMessages()).toEqual(['warning: water Bill Name Already Exist!'])
  expect(step.selectedPlan).toEqual({ name: 'Parking', type: 'OTHER' })
})

test('if the template could not be assigned to the plan, the second attempt creates no second template', async () => {
  const wizard = await openWizard()
  wizard.billingSetUp.storeForLaterSteps({ billPlan: MAINTENANCE })
  wizard.goToStep('2')
  const step = new FormatStepController(wizard)
  step.sampleMarkup.value = '<p>Bill</p>'
  demo.setReply('POST main/template', refusal('Not mapped'))
  await step.onBillFormateAdd()
  expect([getShownMessages(), wizard.billingSetUp.currentStep?.id]).toEqual([['error: Not mapped'], '2'])

  demo.setReply('POST main/template', success(undefined))
  await step.onBillFormateAdd()
  await waitUntilSettled()
  expect(demo.getRequests('POST message/v1/template')).toMatchObject([{ body: { body: '<p>Bill</p>', type: 'View' } }])
  expect(demo.getRequests('POST main/template')[1]!.body).toMatchObject({
    id: expect.any(Number),
    sub_action: 1,
    template_id: expect.any(Number),
  })
  expect(wizard.shell.navigation.actualLocation).toBe('/billing-configuration')
})

test("the preview uses the plan's last cycle with the saved name, and a message names the refused units", async () => {
  await openWizard()
  const testCycles = [
    { id: 1, cycle: '202401', display_name: 'Monthly', bill_type: 1 },
    { id: 2, cycle: '202402', display_name: 'Monthly', bill_type: 1 },
    { id: 3, cycle: '202403', display_name: '', bill_type: 1 },
    { id: 4, cycle: '202404', display_name: 'Monthly', bill_type: 2 },
  ]
  demo.setReply('GET main/getBillingCycle', success(testCycles))
  demo.setReply('POST main/12/billtypeusers', success('["A-103"]'))
  demo.setReply(PREVIEW, { ...refusal('Not billed'), metadata: { errors: { 'A-103': ['No area'] } } })
  const step = await startController(new PreviewStepController(MAINTENANCE, 'Monthly'))
  const body = { bill_type: 1, billing_cycle: '202402', billing_month: '202402', block: '', tower: '', user_ids: [102] }
  expect(demo.getRequests(PREVIEW)).toMatchObject([{ body }])
  expect(getShownMessages().join()).toContain('A-103: No area')
  expect(step.bills).toEqual([])
})

test.each([
  ['GET main/getBillingCycle', success([]), { missingStep: { step: '4' } }],
  ['GET main/getBillingCycle', refusal('No cycles'), { failure: 'No cycles' }],
  ['POST main/12/billtypeusers', success('[]'), { missingStep: { step: '6' } }],
  ['POST main/12/billtypeusers', refusal('No units found !'), { missingStep: { step: '6' } }],
  ['POST main/12/billtypeusers', refusal('No plan'), { failure: 'No plan' }],
])('if %s returns %j, no preview is requested, and the step shows the reason', async (call, reply, state) => {
  await openWizard()
  demo.setReply(call, reply)
  expect(await startController(new PreviewStepController(MAINTENANCE))).toMatchObject(state)
  expect(demo.getRequests(PREVIEW)).toEqual([])
})
