import { expect, test, vi } from 'vitest'
import { openWithSession } from '../http/openWithSession'
import { signIn, getShownMessages } from '../testing/harness'
import { openHelp, openPopupWindow, openWindowWithPost, setHelpQueryString } from './windows'

test('only a configured host gets the session, and no window gets a referrer', () => {
  const { api_token, id } = signIn('admin')
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  openWithSession('/demo/meter/export', { unit: 'A&B' })
  openWithSession('https://elsewhere.example/export')
  expect(open.mock.calls).toEqual([
    [`/demo/meter/export?unit=A%26B&api-token=${api_token}&user-id=${id}`, '_blank', 'noreferrer'],
    ['https://elsewhere.example/export', '_blank', 'noreferrer'],
  ])
})

/** Makes every `window.open` answer the same fake window. */
function fakeWindow() {
  const opened = { opener: window as unknown, document: document.implementation.createHTMLDocument() }
  return { opened, open: vi.spyOn(window, 'open').mockReturnValue(opened as Window) }
}

test('a form is posted from a window without an opener, a list gets numbered names, and a blocked window causes a warning', () => {
  const { opened, open } = fakeWindow()
  const postedForms: unknown[] = []
  vi.spyOn(HTMLFormElement.prototype, 'submit').mockImplementation(function (this: HTMLFormElement) {
    postedForms.push(opened.opener, this.action, Object.fromEntries(new FormData(this)))
  })
  openWindowWithPost('/print', { ids: [4, 7], copy: 'true' }, '')
  open.mockReturnValue(null)
  openWindowWithPost('/print', {}, '')
  expect(postedForms).toEqual([null, 'http://localhost/print', { 'ids[0]': '4', 'ids[1]': '7', copy: 'true' }])
  expect(getShownMessages()).toEqual([expect.stringContaining('Allow pop-ups')])
})

test('a pop-up opens only a web address, and without an opener', () => {
  const { opened, open } = fakeWindow()
  for (const address of [' JavaScript:alert(1)', 'data:text/html,x', '', null, 'https://files.example/bill.pdf']) {
    openPopupWindow(address)
  }
  expect(open.mock.calls.map(([address]) => address)).toEqual(['https://files.example/bill.pdf'])
  expect(opened.opener).toBeNull()
})

test('help opens at a search or at a page', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  for (const [text, exact] of [
    ['Asset & PPM', false],
    ['bills/', true],
  ] as const) {
    setHelpQueryString(text, exact)
    openHelp('/help/', 600, 400)
  }
  expect(open.mock.calls.map(([address]) => address)).toEqual(['/help/?s=Asset%20%26%20PPM', '/help/bills/'])
})
