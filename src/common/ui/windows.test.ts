import { expect, test, vi } from 'vitest'
import { openWithSession } from '../http/openWithSession'
import { signIn, told } from '../testing/harness'
import { openHelp, openWindowWithPost, setHelpQueryString } from './windows'

test('only a configured host gets the session, and no window a referrer', () => {
  const { api_token, id } = signIn('admin')
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  openWithSession('/demo/meter/export', { unit: 'A&B' })
  openWithSession('https://elsewhere.example/export')
  expect(open.mock.calls).toEqual([
    [`/demo/meter/export?unit=A%26B&api-token=${api_token}&user-id=${id}`, '_blank', 'noreferrer'],
    ['https://elsewhere.example/export', '_blank', 'noreferrer'],
  ])
})

test('a form is posted into its window, a list with numbered names; a blocked window is told', () => {
  const posted: unknown[] = []
  vi.spyOn(HTMLFormElement.prototype, 'submit').mockImplementation(function (this: HTMLFormElement) {
    posted.push(this.target, Object.fromEntries(new FormData(this)))
  })
  vi.spyOn(window, 'open').mockReturnValueOnce(window).mockReturnValue(null)
  openWindowWithPost('/print', { ids: [4, 7], copy: 'true' }, '', 'bills')
  openWindowWithPost('/print', {}, '', 'blocked')
  expect(posted).toEqual(['bills', { 'ids[0]': '4', 'ids[1]': '7', copy: 'true' }])
  expect(document.forms).toHaveLength(0)
  expect(told()).toEqual([expect.stringContaining('Allow pop-ups')])
})

test('help opens at a search or at a page', () => {
  const open = vi.spyOn(window, 'open').mockReturnValue(null)
  for (const [text, exact] of [
    ['Asset & PPM', false],
    ['bills/', true],
  ] as const) {
    setHelpQueryString(text, exact)
    openHelp('/help/', 'Help', 600, 400)
  }
  expect(open.mock.calls.map(([address]) => address)).toEqual(['/help/?s=Asset%20%26%20PPM', '/help/bills/'])
})
