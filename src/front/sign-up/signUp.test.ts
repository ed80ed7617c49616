import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { demo, signIn, useSettings } from '@/common/testing/harness'
import { dateToISO, interpolate } from './display'
import { HttpService, SignUpService, UserSrvc } from './services'

const body = { name: 'Cedar' }

test.each([
  ['GET main/isemailregistered', () => SignUpService.isEmailAlreadyExist('a+b@c.d'), { email: 'a+b@c.d' }, {}],
  ['POST main/registerfacility', () => SignUpService.facilityAdd('t&x=1', body), { token: 't&x=1' }, body],
  ['POST leads/v1/addlead', () => SignUpService.addZohoLead(body), {}, body],
  ['DELETE main/team', () => HttpService.delete('/demo/main/team', body), {}, body],
  [
    'POST main/v1/changePassword',
    () => UserSrvc.changePassword(body),
    { 'api-token': 'demo-token-6', 'user-id': '6' },
    body,
  ],
])('%s sends all values unchanged, and returns a refusal to the caller', async (route, send, query, sent) => {
  useSettings({ EXTERNAL_SERVER_URL: '/demo/leads/' })
  signIn(6)
  demo.setReply(route, refusal('No'))
  expect(await send()).toEqual(refusal('No'))
  expect(demo.getRequests(route).map((call) => [call.query, call.body])).toEqual([[query, sent]])
})

test('dates are converted from local time, and the version is inserted at each placeholder', () => {
  expect(dateToISO('2026-03-01 00:00:00')).toBe(new Date(2026, 2, 1).toISOString())
  expect(['0000-00-00 00:00:00', '', 'soon', null].filter(dateToISO)).toEqual([])
  expect(interpolate('v%VERSION% (%VERSION%)')).toBe('v0.1 (0.1)')
})
