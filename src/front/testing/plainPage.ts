// Plays the person before a page without a framework.
import { readFileSync } from 'node:fs'
import { openAddress, openedAddresses, waitUntilSettled } from '@/common/testing/harness'
import { element } from '../page'

const markupOf = (file: string): string =>
  readFileSync(`src/${file}`, 'utf8').replace(/<!-- include (\S+) -->/g, (_, part: string) => markupOf(part))

/** Shows a page's markup, with its script not yet started. */
export function showPage(file: string, query = ''): void {
  openAddress(file + query)
  document.body.inert = false
  document.body.innerHTML = /<body>(.*)<\/body>/s.exec(markupOf(file))![1]!
}

/** Types into fields, then submits a form or presses a button. */
export function press(id: string, fields: Record<string, string> = {}) {
  for (const [field, value] of Object.entries(fields)) {
    element(field).value = value
    element(field).dispatchEvent(new Event('input'))
  }
  element(id).dispatchEvent(new Event(element(id).tagName === 'FORM' ? 'submit' : 'click', { cancelable: true }))
  return waitUntilSettled()
}

export const shown = (id: string) => (element(id).closest('[hidden]') ? undefined : element(id).textContent?.trim())

export const target = () => openedAddresses.map((address) => address.replace('http://localhost/', '')).join()
