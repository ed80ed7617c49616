import { booksOf } from '@demo/books/history'
import { httpError, plainText, refusal, success } from '@demo/core/route'
import { linkKey } from '@demo/links/documents'
import { expect, test, vi } from 'vitest'
import { demo } from '@/common/testing/harness'
import { readLink, type Link } from './link'
import { linkedBill } from './linkedBill'

function billLink(more: Link = {}): Link {
  const { id } = booksOf(demo.site).bills.find(({ user_id }) => user_id === 4)!
  return { uid: '4', id: String(id), key: linkKey(4), sid: '12', ...more }
}

/** The host has these format files, each holding its own name. */
function hostHas(...files: string[]) {
  const services = fetch
  vi.stubGlobal('fetch', async (address: string, options: RequestInit) => {
    const [, name] = /view\/bill\/(.*)\.html/.exec(address) ?? []
    return name ? new Response(`<p>${name}`, { status: files.includes(name) ? 200 : 404 }) : services(address, options)
  })
}

test.each([
  ['#/bill?uid=4&id=7&billtype=', '/bill', { uid: '4', id: '7' }],
  ['#/receipt/?key=1%262', '/receipt', { key: '1&2' }],
  ['#/other?sid=12', '/complaint-report', { sid: '12' }],
  ['', '/complaint-report', {}],
])('the address "%s"', (hash, route, link) => expect(readLink(hash)).toEqual({ route, link }))

const NONE = refusal('There is none.')
const PLAN = { billtype: '1', billtypecode: 'cam' }

test.each([
  ['format', plainText('<p>format'), success({ template: '<p>stored' }), PLAN, []],
  ['stored', httpError(500), success({ template: '<p>stored' }), PLAN, []],
  ['cam', NONE, httpError(500), PLAN, ['cam', 'bill-12']],
  ['bill-12', NONE, success(), PLAN, ['bill-12']],
  ['bill-12', NONE, NONE, { billtypecode: 'cam' }, ['cam', 'bill-12']],
  ['bill-2', NONE, NONE, { billtype: '1' }, ['bill-12']],
])('the choice of a format ends in %s (%#)', async (chosen, format, template, plan, files) => {
  hostHas(...files, 'bill-2')
  demo.on('GET main/billformat', format)
  demo.on('GET main/getbilltemplate', template)
  expect((await linkedBill(billLink(plan))).data!.format).toBe(`<p>${chosen}`)
})

test("a plan without a cycle takes the society's, and a missing header is no reason to hide the bill", async () => {
  hostHas('bill-2')
  demo.on('GET main/societyForRPT', httpError(500))
  const { data } = await linkedBill(billLink({ billtype: '99' }))
  expect(demo.sent('GET main/billingCycle').map(({ query }) => query.bill_type)).toEqual(['99', undefined])
  expect(data!.setting).toMatchObject({ cycle: { cycle: data!.bills[0]!.billing_month }, society: { id: 12 } })
})

test('a refused bill shows the reason, and nothing is asked for it', async () => {
  hostHas('bill-2')
  expect(await linkedBill(billLink({ key: '1234567890' }))).toEqual(refusal('This link is not valid.'))
  expect([...demo.sent('GET main/chargesName'), ...demo.sent('GET main/billingCycle')]).toEqual([])
})
