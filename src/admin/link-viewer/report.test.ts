import { getBooks } from '@demo/books/sampleBooks'
import { httpError, textReply, refusal, success } from '@demo/core/route'
import { getLinkKey } from '@demo/links/linkedDocuments'
import { expect, test, vi } from 'vitest'
import { demo } from '@/common/testing/harness'
import { parseLink, type LinkParameters } from './link'
import { loadLinkedBill } from './loadLinkedBill'

function createBillLink(more: LinkParameters = {}): LinkParameters {
  const { id } = getBooks(demo.site).bills.find(({ user_id }) => user_id === 4)!
  return { uid: '4', id: String(id), key: getLinkKey(4), sid: '12', ...more }
}

/** Simulates a server that has these format files. Each file contains its own name. */
function stubFormatFiles(...files: string[]) {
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
])('the address "%s" is parsed', (hash, route, link) => expect(parseLink(hash)).toEqual({ route, link }))

const NONE = refusal('There is none.')
const PLAN = { billtype: '1', billtypecode: 'cam' }

test.each([
  ['format', textReply('<p>format'), success({ template: '<p>stored' }), PLAN, []],
  ['stored', httpError(500), success({ template: '<p>stored' }), PLAN, []],
  ['cam', NONE, httpError(500), PLAN, ['cam', 'bill-12']],
  ['bill-12', NONE, success(), PLAN, ['bill-12']],
  ['bill-12', NONE, NONE, { billtypecode: 'cam' }, ['cam', 'bill-12']],
  ['bill-2', NONE, NONE, { billtype: '1' }, ['bill-12']],
])('the bill is shown in the format "%s" (%#)', async (chosen, format, template, plan, files) => {
  stubFormatFiles(...files, 'bill-2')
  demo.setReply('GET main/billformat', format)
  demo.setReply('GET main/getbilltemplate', template)
  expect((await loadLinkedBill(createBillLink(plan))).data!.format).toBe(`<p>${chosen}`)
})

test("a plan without a cycle uses the society's cycle, and the bill is shown even without the society's data", async () => {
  stubFormatFiles('bill-2')
  demo.setReply('GET main/societyForRPT', httpError(500))
  const { data } = await loadLinkedBill(createBillLink({ billtype: '99' }))
  expect(demo.getRequests('GET main/billingCycle').map(({ query }) => query.bill_type)).toEqual(['99', undefined])
  expect(data!.context).toMatchObject({ cycle: { cycle: data!.bills[0]!.billing_month }, society: { id: 12 } })
})

test('if the service refuses the bill, the reason is returned, and no charges or cycles are requested', async () => {
  stubFormatFiles('bill-2')
  expect(await loadLinkedBill(createBillLink({ key: '1234567890' }))).toEqual(refusal('This link is not valid.'))
  expect([...demo.getRequests('GET main/chargesName'), ...demo.getRequests('GET main/billingCycle')]).toEqual([])
})
