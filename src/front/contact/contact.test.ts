import { refusal } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { demo, useSettings } from '@/common/testing/harness'
import { element } from '../page'
import { press, showPage, shown } from '../testing/plainPage'
import { bindFeedbackForm } from './feedbackForm'
import { startContactPage } from './startContactPage'

function openPage(query = '') {
  showPage('admin-contact.html', query)
  // The captcha's script is caught on its way into the page.
  const added = vi.spyOn(document.head, 'append').mockReturnValue()
  startContactPage()
  return added.mock.lastCall?.[0] as HTMLScriptElement | undefined
}

test.each([
  ['', 'admin-web-login'],
  ['?source=spring+fair%21', 'spring fair!'],
  ['?source', ''],
  ['?source=fair&name=admin-app', 'admin-app-login'],
])('a lead from "%s" has the source "%s"', (query, source) => {
  openPage(query)
  expect(element('select-lead-source').value).toBe(source)
})

test('a form that can never be sent says why', async () => {
  openPage()!.dispatchEvent(new Event('error'))
  await expect.poll(() => shown('trouble')).toContain('could not be loaded')

  useSettings({ CRM_LEAD_URL: '' })
  openPage()
  expect([shown('trouble'), element('formsubmit').disabled]).toEqual([expect.stringContaining('not set up'), true])
})

test('the feedback form sends trimmed fields, and is emptied only when they are accepted', async () => {
  const empty = { email: '', society_id: '', flat_no: '', phone_no: '', emailSubject: '', emailBody: '' }
  const fields = ['name', ...Object.keys(empty)].map((id) => `<input id="${id}">`).join('')
  document.body.innerHTML = `<section id="contact"><form id="contactform">${fields}<button id="button-send"></button>
    </form><p id="success"></p><p id="error"></p></section>`
  bindFeedbackForm()
  const state = () => [shown('success'), shown('error'), shown('button-send'), element('name').value]

  const mend = demo.on('POST main/sendFeedback', refusal('Not now'))
  await press('button-send', { name: ' Asha ' })
  expect(demo.requests[0]?.body).toEqual({ name: 'Asha', ...empty })
  expect(state()).toEqual([undefined, 'Not now', 'Submit', ' Asha '])
  mend()
  await press('button-send')
  expect(state()).toEqual([expect.stringContaining('Thank you'), undefined, 'Submit', ''])
})
