// Helpers for tests of pages without a framework. They do what a person does, and return what a person sees.
import { readFileSync } from 'node:fs'
import { openAddress, openedAddresses, waitUntilSettled } from '@/common/testing/harness'
import { getElement } from '../page'

const readMarkup = (file: string): string =>
  readFileSync(`src/${file}`, 'utf8').replace(/<!-- include (\S+) -->/g, (_, part: string) => readMarkup(part))

/** Shows the HTML of a page. The page's script isn't started yet. */
export function showPage(file: string, query = ''): void {
  openAddress(file + query)
  document.body.inert = false
  document.body.innerHTML = /<body>(.*)<\/body>/s.exec(readMarkup(file))![1]!
}

/** Types the values into the fields. Then submits the form or presses the button with this id. */
export function fillAndPress(id: string, fields: Record<string, string> = {}) {
  for (const [field, value] of Object.entries(fields)) {
    getElement(field).value = value
    getElement(field).dispatchEvent(new Event('input'))
  }
  getElement(id).dispatchEvent(new Event(getElement(id).tagName === 'FORM' ? 'submit' : 'click', { cancelable: true }))
  return waitUntilSettled()
}

export const getVisibleText = (id: string) =>
  getElement(id).closest('[hidden]') ? undefined : getElement(id).textContent?.trim()

export const getOpenedPages = () => openedAddresses.map((address) => address.replace('http://localhost/', '')).join()
