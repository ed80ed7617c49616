// Finding and working the controls that every app has.
import type { FrameLocator, Locator, Page } from 'playwright-core'

type Within = Page | FrameLocator | Locator

/** By its whole name, so that "Save" is not "Save as draft". */
export const button = (within: Within, name: string | RegExp) => within.getByRole('button', { name, exact: true })

export const press = (within: Within, name: string | RegExp) => button(within, name).click()

/** The first of several with one name: a list may show more of them later, as it loads on until it fills the window. */
export const pressFirst = (within: Within, name: string | RegExp) => button(within, name).first().click()

export const rowWith = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text })

/**
 * Waits for a message from the moment of the press that leads to it: `told(page, 'Saved.', press(page, 'Save'))`. Good
 * news goes by itself after three seconds, and a loaded machine could then look too late.
 */
export const told = (page: Page, text: string, pressed: Promise<void>) =>
  Promise.all([page.getByText(text).waitFor(), pressed])

/** Types into a searching select, and takes the first option that it then offers under that text. */
export async function pick(box: Locator, text: string): Promise<void> {
  await box.fill(text)
  await box.page().getByRole('option', { name: text }).first().click()
}
