import { refusal } from '@demo/core/route'
import { expect, test } from 'vitest'
import { visit } from './journey'

test.each(['desk', 'phone'] as const)(
  'on a %s a refused list says why, and a toast stays within reach',
  async (screen) => {
    const { page, demo } = await visit({ as: 'resident', screen })
    const mend = demo.setReply('GET main/my/complaints', refusal('Your session has expired.'))
    demo.setReply('GET main/allComplaintCountAndTypeList', refusal('The natures are not available.'))
    await page.goto('/admin/#/resident/complaint')

    await page.getByText('Your session has expired.').waitFor()
    await page.getByText('The natures are not available.').waitFor()

    // The toast moves into the dialog, outside which nothing can be pressed.
    await page.getByRole('button', { name: 'New Complaint' }).click()
    await page.locator('dialog .toasts').waitFor()
    await page.getByRole('button', { name: 'Hide message' }).click()
    expect(await page.locator('.toasts > *').count()).toBe(0)
    await page.keyboard.press('Escape')

    mend()
    await page.getByRole('main').getByRole('button', { name: 'Try Again' }).first().click()
    await page.getByText('Your session has expired.').waitFor({ state: 'detached' })
  },
)
