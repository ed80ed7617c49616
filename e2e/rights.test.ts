import { findUser } from '@demo/accounts/people'
import { createDemoSite } from '@demo/createDemoSite'
import { expect, test } from 'vitest'
import type { Role } from '@/common/session/sessionRecord'
import { visit } from './journey'

test('a right that is taken from a role group leaves that group’s menu', async () => {
  const { page } = await visit({ as: 'admin' })
  const inMenu = (name: string) => page.getByRole('navigation').getByText(name, { exact: true })

  await page.goto('/admin/#/add-role-nonresident')
  await page.getByRole('row', { name: 'Estate Manager' }).getByRole('button', { name: 'Edit Permission' }).click()
  await inMenu('Inventory').waitFor()
  await page.getByRole('tab', { name: 'Services' }).click()
  await page.getByLabel('Inventory: WRITE').uncheck()
  await page.getByRole('button', { name: 'Save' }).click()
  await inMenu('Inventory').waitFor({ state: 'detached' })

  await page.reload()
  await page.getByRole('tab', { name: 'Services' }).click()
  expect(await page.getByLabel('Inventory: WRITE').isChecked()).toBe(false)
  expect([await inMenu('Inventory').count(), await inMenu('Visitor').count()]).toEqual([0, 1])
})

interface Case {
  as: Role
  /** In place of the role's own. */
  rights?: string[]
  open: string[]
  closed: string[]
}

test.each<Case>([
  { as: 'groundstaff', open: ['complaint'], closed: ['staff', 'complaint-escalation', 'setting'] },
  { as: 'resident', open: ['unlisted/my-events'], closed: ['guard-patroling', 'customform', 'unlisted/expenses'] },
  { as: 'supervisor', open: ['staff', 'import'], closed: ['setting'] },
  { as: 'admin', rights: ['COM.CRU'], open: ['staff', 'notice'], closed: ['income-expense', 'payment'] },
  { as: 'admin', rights: ['URD.R'], open: ['staff'], closed: ['complaint', 'add-role-nonresident'] },
  { as: 'admin', rights: ['BILL.R'], open: ['payment', 'society-configuration'], closed: ['income-expense'] },
  { as: 'admin', rights: ['STG.R'], open: ['billing-configuration', 'add-role-nonresident'], closed: ['bill'] },
])('an address opens only for those who are led there: $as $rights', async ({ as, rights, open, closed }) => {
  const demo = createDemoSite()
  if (rights) findUser(demo.site.users, as).permissions = rights
  const { page } = await visit({ as, demo })

  const seen = { open: [] as string[], closed: [] as string[] }
  for (const address of [...open, ...closed]) {
    // A new query loads the page again, so nothing of the last screen is taken for this one.
    await page.goto(`/admin/?${address}#/${address}`)
    await page.waitForFunction(() => document.querySelector('main > :not(:has(> .spinner))'))
    const isClosed = await page.getByText('You are not Authorized to access this URL').isVisible()
    seen[isClosed ? 'closed' : 'open'].push(address)
  }
  expect(seen).toEqual({ open, closed })
})
