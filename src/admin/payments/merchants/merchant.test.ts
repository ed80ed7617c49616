import { expect, test } from 'vitest'
import { blankForm } from '@/common/ui/inputs/fields'
import { fromMaster, merchantBody, merchantFields, type Merchant } from './merchant'

const data = '{"payment_data":{"currency":"INR"},"credentials":{"key":"k1"}}'
const stored: Merchant = {
  id: 7,
  name: 'Pay',
  data,
  enable: '1',
  other_detail: '{"allowed_plans":{"3":"true","4":"0"},"fee":2}',
}

const saved = (merchant: Merchant, typed = {}) =>
  merchantBody(merchant, { ...blankForm(merchantFields(merchant)), ...typed })

test("a merchant made from a master has the master's fields, but neither its id nor its plans", () => {
  expect(saved(fromMaster(stored))).toMatchObject({ id: undefined, data, other_detail: '{}' })
  expect(merchantFields(stored)['credentials.key']!.type).toBe('password')
})

test('a change keeps what the form does not show', () => {
  expect(saved(stored, { plans: ['3', '5'], 'credentials.key': 'k2' })).toMatchObject({
    id: 7,
    data: data.replace('k1', 'k2'),
    other_detail: '{"allowed_plans":{"3":"true","5":"1"},"fee":2}',
  })
})
