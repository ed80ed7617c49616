import { expect, test } from 'vitest'
import { parseListReply } from '@/common/http/reply'
import { createDemoSite } from '../createDemoSite'
import { createSampleSite } from '../site'
import { createCrudHandlers } from './crudHandlers'
import type { Call, Handler } from './route'
import { createRouteFinder } from './router'
import { times } from './sampleHelpers'
import { perSite } from './perSite'

const gates = perSite(() => times(25, (n) => ({ id: n + 1, name: `Gate ${n + 1}`, side: n % 3, hours: { to: 22 } })))

const gateHandlers = createCrudHandlers(gates, {
  name: 'gate',
  filters: { side: 'side' },
  jsonFields: ['hours'],
  getRefusalReason: ({ name }, others) => others.some((other) => other.name === name) && 'The name is taken.',
})

const callHandler = (handler: Handler, call: Partial<Call>, site = createSampleSite()) =>
  handler({ query: {}, body: {}, params: {}, ...call } as Call, site)

test.each([
  ['envelope', { query: { side: ['0', '1'], page_no: '2' } }],
  ['total', { body: { side: [0, 1], page: 2 } }],
  ['numbered', { query: { side: ['0', '1'] }, params: { pageNo: '2', perPage: '10' } }],
] as const)('a list in the format "%s" is filtered first, and then divided into pages', (shape, call) => {
  const { rows, count } = parseListReply(callHandler(gateHandlers.list(shape), call))
  expect([count, rows.length, rows[0]]).toEqual([17, 7, { id: 16, name: 'Gate 16', side: 0, hours: '{"to":22}' }])
})

test('a write changes only its own site, and a refused write changes nothing', () => {
  const site = createSampleSite()
  callHandler(gateHandlers.update, { body: { id: '2', hours: '{"to":20}' } }, site)
  expect(callHandler(gateHandlers.update, { body: { id: 2, name: 'Gate 1' } }, site)).toMatchObject({ status: 'error' })
  expect(gates(site)[1]).toEqual({ id: 2, name: 'Gate 2', side: 1, hours: { to: 20 } })
  expect(gates(createSampleSite())[1]!.hours).toEqual({ to: 22 })
})

test("two areas can't declare the same route, even if its parameters have different names", () => {
  const areas = {
    gates: { 'GET main/gate/:id': gateHandlers.get },
    guards: { 'GET main/gate/:gate': gateHandlers.get },
  }
  expect(() => createRouteFinder(areas)).toThrow('GET main/gate/:gate is declared twice: in gates and in guards.')
})

test('repeated query keys become lists', async () => {
  const demo = createDemoSite()
  await demo.handleRequest({
    method: 'GET',
    url: 'http://localhost/demo/main/logout?a=1&a=2&a=3&b[]=4&c=5',
    headers: {},
  })
  expect(demo.requests[0]!.query).toEqual({ a: ['1', '2', '3'], b: ['4'], c: '5' })
})
