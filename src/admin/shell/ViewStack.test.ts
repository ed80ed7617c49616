import { expect, test } from 'vitest'
import { closeTopmostView, openViews } from '@/common/ui/dialogs/backStack'
import { answerDialog, waitUntilSettled, startController } from '@/common/testing/harness'
import { openShell } from '../testing/openScreen'
import { ViewStack } from './ViewStack'

async function openPageWithView(view: string) {
  const shell = await openShell()
  await shell.navigation.changeModWithView('complaint', view)
  const page = await startController(new ViewStack(shell, { read: 'Units', details: 'Unit', update: 'Update Unit' }))
  const getShownView = async () => waitUntilSettled().then(() => [page.view, shell.navigation.modIconHead?.view])
  return { page, shown: getShownView, navigation: shell.navigation }
}

test('starts with the requested view, and Back returns through the open views to the list', async () => {
  const { page, shown } = await openPageWithView('details')
  expect(await shown()).toEqual(['details', 'Unit'])
  page.showSubview('update')
  expect(await shown()).toEqual(['update', 'Update Unit'])
  closeTopmostView()
  expect(await shown()).toEqual(['details', 'Unit'])
  page.goBack()
  expect(await shown()).toEqual(['read', 'Units'])
  expect(closeTopmostView()).toBe(false)
})

test("if the screen was left before the save finished, the next screen's view stays open", async () => {
  const { page, navigation } = await openPageWithView('update')
  const pendingClose = page.closeAfterSave(Promise.resolve(true))
  page.end()
  await pendingClose
  expect(navigation.ownPageView.view).toBe('update')
})

test.each(['Back', 'the menu'])('before %s closes a changed form, the person is asked', async (action) => {
  const { page, navigation } = await openPageWithView('unknown')
  expect(page.view).toBe('read')
  page.show('update')
  openViews.at(-1)!.hasChanges = () => true
  const leave = () => (action === 'Back' ? page.goBack() : void navigation.changeMod('complaint'))

  await import('@/common/ui/dialogs/ask')
  leave()
  await answerDialog()
  expect(page.view).toBe('update')
  leave()
  await answerDialog({})
  expect(page.view).toBe('read')
})
