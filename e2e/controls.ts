// Functions that find and use the controls of any app.
import type { FrameLocator, Locator, Page } from 'playwright-core'

type Container = Page | FrameLocator | Locator

/** A text must match the whole name, so that "Save" does not find "Save as draft". */
export const button = (container: Container, name: string | RegExp) =>
  container.getByRole('button', { name, exact: true })

export const press = (container: Container, name: string | RegExp) => button(container, name).click()

/** Presses the first button with this name. There may be several, and a list may add more while it fills the window. */
export const pressFirst = (container: Container, name: string | RegExp) => button(container, name).first().click()

export const rowWith = (page: Page, text: string) => page.getByRole('row').filter({ hasText: text })

/**
 * Waits for a message while the action that causes it is still running. Success messages disappear after three seconds,
 * so on a busy machine they could be gone if the test waited for the action first.
 * Example: `expectMessage(page, 'Saved.', press(page, 'Save'))`
 */
export const expectMessage = (page: Page, text: string, action: Promise<void>) =>
  Promise.all([page.getByText(text).waitFor(), action])

/** Types a text into a combobox, and chooses the first option that contains it. */
export async function pickOption(combobox: Locator, text: string): Promise<void> {
  await combobox.fill(text)
  await combobox.page().getByRole('option', { name: text }).first().click()
}
