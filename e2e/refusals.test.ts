import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { openPage } from './journey'

test.each(['desk', 'phone'] as const)(
  'on a %s, a refused list shows the reason, and a toast can be closed while a dialog is open',
  async (screen) => {
    const { page, demo } = await openPage({ as: 'resident', screen })
    const restoreReply = demo.setReply('GET main/my/complaints', refusal('Your session has expired.'))
    demo.setReply('GET main/allComplaintCountAndTypeList', refusal('The natures are not available.'))
    await page.goto('/admin/#/resident/complaint')

    await page.getByText('Your session has expired.').waitFor()
    await page.getByText('The natures are not available.').waitFor()

    // Toasts move into the open dialog, because nothing outside it can be pressed.
    await page.getByRole('button', { name: 'New Complaint' }).click()
    await page.locator('dialog .toasts').waitFor()
    await page.getByRole('button', { name: 'Hide message' }).click()
    expect(await page.locator('.toasts > *').count()).toBe(0)
    await page.keyboard.press('Escape')

    restoreReply()
    await page.getByRole('main').getByRole('button', { name: 'Try Again' }).first().click()
    await page.getByText('Your session has expired.').waitFor({ state: 'detached' })
  },
)
