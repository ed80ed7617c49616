import { LAKEVIEW } from '../accounts/people'
import { collection } from '../core/collection'
import type { Routes } from '../core/route'
import { share } from '../core/share'

/** Those of customer 0 are shared by all societies. */
const templates = share(() =>
  [
    {
      customer_id: LAKEVIEW,
      type: 'EMAIL',
      name: 'Welcome',
      subject: 'Welcome to Lakeview Residency',
      body: '<p>Dear resident,</p><p>Your account is ready.</p>',
    },
    {
      customer_id: LAKEVIEW,
      type: 'EMAIL',
      name: 'Due reminder',
      subject: null,
      body: '<p>Your maintenance bill is <b>due this week</b>.</p>',
    },
    {
      customer_id: LAKEVIEW,
      type: 'REFERRAL_COMMERCIAL_FORMAT',
      name: 'Terms',
      body: '<h2>What you get</h2><p>Your society gets one month free for each community that signs up.</p>',
    },
    {
      customer_id: 0,
      type: 'REFERRAL_PROCESS_FORMAT',
      name: 'Process',
      body: '<h2>How it works</h2><ol><li>You name a contact.</li><li>We call within two days.</li><li>They sign up.</li></ol>',
    },
  ].map((template, n) => ({ id: n + 1, ...template })),
)

const list = collection(templates, { filters: { customer_id: 'customer_id', type: 'type' } }).list()

export const templateRoutes: Routes = {
  'GET message/v1/gettemplatesbytype': list,
  'GET message/v1/emailtemplate': (call, site) => list({ ...call, query: { ...call.query, type: 'EMAIL' } }, site),
}
