import { expect, test } from 'vitest'
import { closeTopmost, layers } from '@/common/ui/dialogs/backStack'
import { answerDialog, waitUntilSettled, started } from '@/common/testing/harness'
import { openShell } from '../testing/openScreen'
import { ViewStack } from './Views'

async function openViews(view: string) {
  const shell = await openShell()
  await shell.navigation.changeModWithView('complaint', view)
  const page = await started(new ViewStack(shell, { read: 'Units', details: 'Unit', update: 'Update Unit' }))
  const shown = async () => waitUntilSettled().then(() => [page.view, shell.navigation.modIconHead?.view])
  return { page, shown, navigation: shell.navigation }
}

test('starts on the view that was asked for, and Back leads through those left open to the list', async () => {
  const { page, shown } = await openViews('details')
  expect(await shown()).toEqual(['details', 'Unit'])
  page.showAbove('update')
  expect(await shown()).toEqual(['update', 'Update Unit'])
  closeTopmost()
  expect(await shown()).toEqual(['details', 'Unit'])
  page.back()
  expect(await shown()).toEqual(['read', 'Units'])
  expect(closeTopmost()).toBe(false)
})

test('a save that is answered once its screen has been left closes no view of the next one', async () => {
  const { page, navigation } = await openViews('update')
  const closed = page.closeAfter(Promise.resolve(true))
  page.end()
  await closed
  expect(navigation.ownPageView.view).toBe('update')
})

test.each(['Back', 'the menu'])('a changed form asks before %s drops it', async (way) => {
  const { page, navigation } = await openViews('unknown')
  expect(page.view).toBe('read')
  page.show('update')
  layers.at(-1)!.hasChanges = () => true
  const leave = () => (way === 'Back' ? page.back() : void navigation.changeMod('complaint'))

  await import('@/common/ui/dialogs/ask')
  leave()
  await answerDialog()
  expect(page.view).toBe('update')
  leave()
  await answerDialog({})
  expect(page.view).toBe('read')
})
