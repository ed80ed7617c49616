import { expect, test, vi } from 'vitest'
import { signIn } from '@/common/testing/harness'
import { openPage, createLinkedSites } from '../frame/testing/openPage'
import { createSiteRouter } from './createSiteRouter'
import { PPMMenuDashboardCtrl } from './PPMMenuDashboardCtrl'

function openShell(path: string, permissions: string[] = []) {
  signIn('admin', { permissions })
  openPage(`vantix/#!${path}`, createLinkedSites({ 40: true, 12: true, 3: true }))
  const route = createSiteRouter().router.resolve(path)
  return new PPMMenuDashboardCtrl(() => route)
}

const getMenuLinks = (shell: PPMMenuDashboardCtrl) =>
  shell.menuList.flatMap(({ items }) => items.map(({ links: [link] }) => link?.path ?? link?.href))

test.each([
  [['PPM.R'], ['/site/12/dashboard', '../staff/', '/site/12/reports', '/site/12/setup']],
  [['PPM_WRK.UR'], ['/site/12/work-order', '/site/12/breakdown']],
  [['PPM_WRKX.R', 'PPM_AST.CUD'], []],
])('the menu contains the screens that the rights %j allow', (permissions, expected) => {
  expect(getMenuLinks(openShell('/site/12/pm', permissions))).toEqual(expected)
})

test.each([
  ['PPM_WOV.U', '/site/12/pm', true],
  ['BILL.R', '/site/12/pm', false],
  ['BILL.R', '/site/12/wo/WO-7', true],
])('whether a user whose only right is %s can open %s: %s', (right, path, opens) => {
  expect(openShell(path, [right]).isAdmitted).toBe(opens)
})

test('the menu is empty without a site', () => {
  expect(getMenuLinks(openShell('/site/99/pm', ['PPM.R']))).toEqual([])
})

test('another site can be found by name and number, and opens the same screen in a new window', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  const shell = openShell('/site/40/wo/WO-7?from=/site/40/')
  expect(shell.pageTitle).toBe('WO/WO-7 · Hill View')
  expect(shell.filterSites('').map(({ id }) => id)).toEqual([3, 12, 40])
  shell.filterSites('PARK1').forEach(shell.openSiteInNewTab)
  expect(open.mock.calls).toEqual([['http://localhost/vantix/#!/site/12/wo/WO-7?from=/site/40/']])
})
