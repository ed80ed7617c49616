import { expect, onTestFinished, test, vi } from 'vitest'
import { demo, expectLogged } from '../testing/harness'
import { httpError } from '@demo/core/route'
import { setLanguage } from './setLanguage'
import { LANG } from './texts'

async function startWith(code: string) {
  localStorage.setItem('lang', code)
  await setLanguage()
}

test.each([
  ['hi', { CANCEL: 'रद्द करें' }, 'रद्द करें', 'hi'],
  ['hi', httpError(500), 'Cancel', 'hi'],
  ['fr', { CANCEL: 'Annuler' }, 'Cancel', 'en'],
])('a start in %s lays what its table has over English (%#)', async (code, table, cancel, stored) => {
  onTestFinished(() => startWith('en'))
  expectLogged(/could not be loaded/)
  demo.on('GET /admin/common/assets/i18n/*', table)
  await startWith(code)
  expect([LANG.CANCEL, LANG.CLOSE, localStorage.getItem('lang')]).toEqual([cancel, 'Close', stored])
})

test('only another language reloads the page', async () => {
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  await setLanguage('en')
  expect(reload).not.toHaveBeenCalled()
  await setLanguage('km')
  expect([reload.mock.calls.length, localStorage.getItem('lang')]).toEqual([1, 'km'])
  // The person stayed, because of something typed, and chooses again.
  await setLanguage('km')
  expect(reload).toHaveBeenCalledTimes(2)
})
