import { expect, onTestFinished, test, vi } from 'vitest'
import { demo, expectLogged } from '../testing/harness'
import { httpError } from '@demo/core/route'
import { setLanguage } from './setLanguage'
import { LANG } from './texts'

async function startInLanguage(code: string) {
  localStorage.setItem('lang', code)
  await setLanguage()
}

test.each([
  ['hi', { CANCEL: 'रद्द करें' }, 'रद्द करें', 'hi'],
  ['hi', httpError(500), 'Cancel', 'hi'],
  ['fr', { CANCEL: 'Annuler' }, 'Cancel', 'en'],
])(
  'with the language code %s, existing translations replace the English texts (%#)',
  async (code, table, cancel, stored) => {
    onTestFinished(() => startInLanguage('en'))
    expectLogged(/could not be loaded/)
    demo.setReply('GET /admin/common/assets/i18n/*', table)
    await startInLanguage(code)
    expect([LANG.CANCEL, LANG.CLOSE, localStorage.getItem('lang')]).toEqual([cancel, 'Close', stored])
  },
)

test('only another language reloads the page', async () => {
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  await setLanguage('en')
  expect(reload).not.toHaveBeenCalled()
  await setLanguage('km')
  expect([reload.mock.calls.length, localStorage.getItem('lang')]).toEqual([1, 'km'])
  // The person cancelled the reload because of unsaved input, and chooses the language again.
  await setLanguage('km')
  expect(reload).toHaveBeenCalledTimes(2)
})
