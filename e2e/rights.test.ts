import { findUser } from '@demo/accounts/people'
import { createDemoSite } from '@demo/createDemoSite'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type { Role } from '@/common/session/sessionRecord'
import { button } from './controls'
import { openPage } from './journey'

test('a menu entry disappears when its right is taken from the role group', async () => {
  const { page } = await openPage({ as: 'admin' })
  const getMenuEntry = (name: string) => page.getByRole('navigation').getByText(name, { exact: true })

  await page.goto('/admin/#/add-role-nonresident')
  await page.getByRole('row', { name: 'Estate Manager' }).getByRole('button', { name: 'Edit Permission' }).click()
  await getMenuEntry('Inventory').waitFor()
  await page.getByRole('tab', { name: 'Services' }).click()
  await page.getByLabel('Inventory: WRITE').uncheck()
  await page.getByRole('button', { name: 'Save' }).click()
  await getMenuEntry('Inventory').waitFor({ state: 'detached' })

  await page.reload()
  await page.getByRole('tab', { name: 'Services' }).click()
  expect(await page.getByLabel('Inventory: WRITE').isChecked()).toBe(false)
  expect([await getMenuEntry('Inventory').count(), await getMenuEntry('Visitor').count()]).toEqual([0, 1])
})

interface AccessCase {
  as: Role
  /** Replaces the usual rights of the role. */
  rights?: string[]
  open: string[]
  closed: string[]
}

test.each<AccessCase>([
  { as: 'groundstaff', open: ['complaint'], closed: ['staff', 'complaint-escalation', 'setting'] },
  { as: 'resident', open: ['unlisted/my-events'], closed: ['guard-patroling', 'customform', 'unlisted/expenses'] },
  { as: 'supervisor', open: ['staff', 'import'], closed: ['setting'] },
  { as: 'admin', rights: ['COM.CRU'], open: ['staff', 'notice'], closed: ['income-expense', 'payment'] },
  { as: 'admin', rights: ['URD.R'], open: ['staff'], closed: ['complaint', 'add-role-nonresident'] },
  { as: 'admin', rights: ['BILL.R'], open: ['payment', 'society-configuration'], closed: ['income-expense'] },
  { as: 'admin', rights: ['STG.R'], open: ['billing-configuration', 'add-role-nonresident'], closed: ['bill'] },
])('an address opens only for people with the right to it: $as $rights', async ({ as, rights, open, closed }) => {
  const demo = createDemoSite()
  if (rights) findUser(demo.site.users, as).permissions = rights
  const { page } = await openPage({ as, demo })

  const found = { open: [] as string[], closed: [] as string[] }
  for (const address of [...open, ...closed]) {
    // The new query reloads the page, so that the checks below can't find the previous screen.
    await page.goto(`/admin/?${address}#/${address}`)
    await page.waitForFunction(() => document.querySelector('main > :not(:has(> .spinner))'))
    const isClosed = await page.getByText('You are not Authorized to access this URL').isVisible()
    found[isClosed ? 'closed' : 'open'].push(address)
  }
  expect(found).toEqual({ open, closed })
})

test.each([
  ['COM.C', '/admin/#/complaint-dashboard', 'New Complaint'],
  ['BILL.C', '/admin/#/bill', 'Generate Bills'],
  ['URD.C', '/admin/#/user', 'Add Unit'],
  ['MSG.C', '/admin/#/message', 'Compose'],
  ['PPM_WRK.C', '/vantix/#!/site/12/work-order', 'Add WO'],
  ['PPM_PMS.C', '/vantix/#!/site/12/pm', 'Add PM'],
  ['PPM_AST.C', '/vantix/#!/site/12/asset', 'Add Asset'],
  ['PPM_LOC.C', '/vantix/#!/site/12/location', 'Add Location'],
  ['PPM_CMP.C', '/vantix/#!/site/12/compliance', 'Add Compliance'],
  ['PPM_VDR.C', '/vantix/#!/site/12/vendor', 'Add Vendor'],
  ['INV_ITM.C', '/stock/#!/items', 'New Item'],
])('only with the right %s, %s offers "%s"', async (right, address, name) => {
  const demo = createDemoSite()
  const user = findUser(demo.site.users, 'admin')
  // Without the right, some of these buttons are disabled and others are missing.
  const getEnabledButton = (page: Page) => button(page, name).and(page.locator(':enabled'))

  const { page } = await openPage({ as: 'admin', demo })
  await page.goto(address)
  await getEnabledButton(page).waitFor()

  const [module, letter] = right.split('.')
  user.permissions = user.permissions.map((permission) =>
    permission.startsWith(`${module}.`) ? permission.replace(letter!, '') : permission,
  )
  const { page: pageWithoutRight } = await openPage({ as: 'admin', demo })
  await pageWithoutRight.goto(address, { waitUntil: 'networkidle' })
  expect(await getEnabledButton(pageWithoutRight).count()).toBe(0)
})
