import { expect, test } from 'vitest'
import { MANUAL_PLAN } from '@demo/books/plans'
import { refusal, success } from '@demo/core/route'
import { openScreen } from '@/admin/testing/openScreen'
import { answerDialog, demo, getShownMessages } from '@/common/testing/harness'
import { AdminBillController } from '../AdminBillController'
import { IrnController } from './IrnController'

test('e-invoice numbers are requested only for chosen units, and each bill that fails is listed', async () => {
  const screen = await openScreen(AdminBillController, { path: '/bill' })
  const irn = screen.getOrCreateController(IrnController)
  screen.billingForm.choosePlan(MANUAL_PLAN)
  expect(await irn.openGenerateIRNConfirm()).toBe(false)
  expect(getShownMessages()).toEqual(['warning: Select Either cluster / tower or unit'])

  screen.billingForm.units = { tower: 'C' }
  void irn.openGenerateIRNConfirm()
  await answerDialog({})
  expect(demo.getRequests('POST main/generateirn')[0]!.body).toEqual({ bill_type: MANUAL_PLAN, unit_like: 'C' })
  expect(getShownMessages().join('\n')).toMatch(
    /2 Irn generated LKV.*\n.*1 Irn not generated.\nPortal : Bill LKV.* - The GSTIN is missing/,
  )

  demo.setReply('POST main/generateirn', success(refusal('The portal is closed.')))
  void irn.openGenerateIRNConfirm()
  await answerDialog({})
  expect(getShownMessages().at(-1)).toBe('error: The portal is closed.')
})
