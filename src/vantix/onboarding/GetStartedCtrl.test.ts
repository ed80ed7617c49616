/*
 * Tests the set-up of a module for a site, from the first request to the redirect. The cases
 * differ in whether the site already has a record and whether the module is set up, which decides
 * the requests that are sent. Further tests refuse single requests, follow the stock module
 * through its warehouse dialog and check which site record is stored.
 */
import { OAKWOOD } from '@demo/accounts/people'
import { refusal, success, type Call } from '@demo/core/route'
import { expect, test } from 'vitest'
import { createStoredValue } from '@/common/session/storedValue'
import { answerDialog, demo, startController } from '@/common/testing/harness'
import { signInOnSite } from '../api/testing/signInOnSite'
import type { Warehouse } from '../records/stock'
import { GetStartedCtrl, type GetStartedProps } from './GetStartedCtrl'

/**
 * Signs in first, because the controller reads the active site when it is constructed.
 */
function openGetStarted(site: number, props: GetStartedProps) {
  signInOnSite('admin', { site })
  return startController(new GetStartedCtrl(props))
}

// OAKWOOD has no record yet, so one is added before the set-up. Site 27 has a record: PURCHASE
// still needs its set-up request, while VANTIX needs none.
test.each([
  [OAKWOOD, 'VANTIX', 1, 1, 'Ready to betterment'],
  [OAKWOOD, 'STOCK', 1, 1, 'Ready to betterment'],
  [27, 'PURCHASE', 0, 1, 'Ready to betterment'],
  [27, 'VANTIX', 0, 0, 'Configured already !!'],
] as const)(
  'setting up site %i for %s adds %i records and sends %i set-up requests',
  async (site, service, records, setUps, last) => {
    const screen = await openGetStarted(site, { service })
    // The second call starts while the first is running and must return at once, otherwise the
    // requests would be sent twice.
    await Promise.all([screen.onGetStarted(), screen.onGetStarted()])
    expect(demo.getBodies('POST ppm/v3/site')).toEqual(Array(records).fill({ site_id: site, active: true }))
    expect(demo.getBodies('POST ppm/v3/setup')).toEqual(Array(setUps).fill({ service }))
    expect([screen.setupMessages.at(-1), screen.loading_message]).toEqual([last, 'Redirecting...'])
  },
)

// The messages show how far the set-up got. Only a refusal of the last request comes after the
// site was added.
test.each([
  ['GET ppm/v3/site', ['Getting Started...']],
  ['POST ppm/v3/site', ['Getting Started...']],
  ['POST ppm/v3/setup', ['Getting Started...', 'Site added successfully']],
])(
  'if %s is refused, the screen shows a failure, and a second try leaves the site with one record',
  async (route, messages) => {
    const screen = await openGetStarted(OAKWOOD, { service: 'VANTIX' })
    const restoreReply = demo.setReply(route, refusal('No.'))
    await screen.onGetStarted()
    expect([screen.failed, screen.setupMessages]).toEqual([true, messages])
    restoreReply()
    await screen.onGetStarted()
    // The expected array has one element, so a duplicate record would fail too. If only the set-up
    // was refused, the second try finds the record added before and doesn't add another.
    expect(demo.site.siteRecords.filter(({ site_id }) => site_id === OAKWOOD)).toMatchObject([
      { is_setup_vantix: true },
    ])
  },
)

test('for the stock module, a warehouse and number sequences are created, but none for a refused category', async () => {
  // Accepts a single category, so that the others must not get a number sequence.
  demo.setReply('POST ppm/v3/category/item', ({ body }: Call) =>
    body.Name === 'Electrical' ? success(body) : refusal('No.'),
  )
  const addWarehouse = async (warehouse: object) => ({ status: 'success' as const, data: warehouse as Warehouse })
  // Not awaited, because the set-up waits for the warehouse dialog, which is answered next.
  void (await openGetStarted(27, { service: 'STOCK', addWarehouse })).onGetStarted()
  await answerDialog({ Name: 'Store' })

  // The warehouse refers to the site by the `uuid` of its record, not by the number 27.
  const site_id = demo.site.siteRecords[1]!.uuid
  expect(createStoredValue('warehouse').get()).toEqual({ Name: 'Store', created_by: 1, site_id, Active: true })
  const initials = demo.getBodies('PUT ppm/site/27/createsequence').map(({ initial }) => initial)
  expect(initials).toEqual(['Ele', 'REC', 'ISS', 'TRA', 'ADJ', 'RET', 'PRO', 'PRQ'])
  expect(location.hash).toBe('#!/setup/warehouse')
})

// Both sites are already set up for VANTIX, and the record is stored only in that case. Site 12 is
// the user's own.
test.each([
  [12, true],
  [27, false],
])(
  "after the set-up of site %i, its record is stored for the stock app only if it is the user's own site: %s",
  async (site, isKept) => {
    await (await openGetStarted(site, { service: 'VANTIX' })).onGetStarted()
    expect(Boolean(createStoredValue('ppm_site').get())).toBe(isKept)
  },
)
