import { success } from '@demo/core/route'
import { expect, onTestFinished, test, vi } from 'vitest'
import { demo, signIn } from '@/common/testing/harness'
import { startSession } from '../frame/startSession'
import { openPage, createLinkedSites } from '../frame/testing/openPage'
import { createSiteRouter } from './createSiteRouter'

const LINKED_SITES = createLinkedSites({ 12: true, 27: true, 40: false })

async function openAddress(path: string, stored?: typeof LINKED_SITES) {
  signIn('admin')
  demo.setReply('GET main/linkedsites', success(LINKED_SITES))
  openPage(`vantix/#!${path}`, stored)
  const { router, openSiteAndCheckSetUp } = createSiteRouter()
  onTestFinished(router.options.history.destroy)
  const loadSite = vi.fn()
  await Promise.all([router.push(path), startSession({ openSiteAndCheckSetUp, loadSite })])
  return { router, loadSite }
}

test.each([
  ['/', '/site/12/work-order'],
  ['/wo/117?print=1', '/site/12/wo/117?print=1'],
  ['/ppm-asset', '/site/12/work-order'],
  ['/site/abc/pm', '/site/12/work-order'],
  ['/site/99/pm', '/site/12/work-order'],
  ['/site/27/', '/site/27/work-order'],
  ['/site/27/checklist', '/site/27/setup?section=checklist-list'],
  ['/site/40/pm', '/site/40/get-started'],
])('the address %s opens %s, with any stored list of sites', async (path, target) => {
  for (const stored of [undefined, LINKED_SITES, createLinkedSites({ 12: true })]) {
    const { router, loadSite } = await openAddress(path, stored)
    expect(router.currentRoute.value.fullPath).toBe(target)
    expect(loadSite).toHaveBeenCalledTimes(target.endsWith('get-started') ? 0 : 1)
  }
})

test('the address of another site reloads the page', async () => {
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  const { router } = await openAddress('/site/12/pm')
  await router.push('/site/12/asset')
  expect(reload).not.toHaveBeenCalled()
  await router.push('/site/27/asset')
  expect(reload).toHaveBeenCalledOnce()
})
