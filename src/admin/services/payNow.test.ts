import { expect, test, vi } from 'vitest'
import { answerDialog, getTopmostDialogProps, signIn, getShownMessages } from '@/common/testing/harness'
import { payConfirmation } from './payNow'

const DUE = { plan: { id: 2, name: 'Power' }, record: { balance: '1200.40', amount: '1200.40' } }

test.each([
  [999.2, '1000'],
  [undefined, '1201'],
])('with the amount %s, the payment page opens with %s', async (amount, whole) => {
  const { api_token } = signIn('admin')
  const open = vi.spyOn(window, 'open').mockReturnValue({} as Window)
  void payConfirmation(DUE, 'A&1')
  expect(getTopmostDialogProps()).toMatchObject({
    heading: 'Payment against Power',
    fields: { amount: { initialValue: 1201 } },
  })
  await answerDialog({ amount })

  const query = new URL(String(open.mock.lastCall![0]), location.href).searchParams
  expect(Object.fromEntries(query)).toMatchObject({
    ...{ flat_no: 'A&1', amount: whole, remarks: `A&1 paying for amount Rs. ${whole}` },
    ...{ 'api-token': api_token, bill_type: '2' },
  })
})

test('a unit that has paid in advance must enter an amount, and the phone app is told when the browser closes', async () => {
  signIn('resident')
  const [open, closed] = [vi.fn(async (_address: string) => {}), vi.fn()]
  vi.stubGlobal('phoneBridge', { ready: async () => {}, browser: { open } })
  void payConfirmation({ record: { balance: '-50.00', amount: '0.00' } }, 'A-104', { onClosed: closed })
  await answerDialog({ amount: 0 })
  expect(getShownMessages()).toEqual(['warning: Please enter amount greater than 0'])

  await answerDialog({ amount: 10 })
  expect(open.mock.lastCall![0]).not.toContain('bill_type')
  expect(closed).toHaveBeenCalledOnce()
})
