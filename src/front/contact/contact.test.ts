/*
 * Checks the contact page's lead source, its error messages and the separate feedback form. The
 * contact tests load the real page and start it through openPage, while the feedback test builds
 * its own small form, because no page here contains one.
 */
import { refusal } from '@demo/core/route'
import { expect, test, vi } from 'vitest'
import { demo, useSettings } from '@/common/testing/harness'
import { getElement } from '../page'
import { fillAndPress, showPage, getVisibleText } from '../testing/plainPage'
import { addFeedbackFormListeners } from './feedbackForm'
import { startContactPage } from './startContactPage'

function openPage(query = '') {
  showPage('admin-contact.html', query)
  // The captcha's script isn't added to the page, so that the test loads nothing.
  const appendScript = vi.spyOn(document.head, 'append').mockReturnValue()
  startContactPage()
  // This is the script element that would have been added, so a test can fire its events itself.
  return appendScript.mock.lastCall?.[0] as HTMLScriptElement | undefined
}

// A plus sign is decoded as a space and "%21" as "!". A `source` without a value stays empty,
// because only a missing one gets the default. The admin app's name wins over any source.
test.each([
  ['', 'admin-web-login'],
  ['?source=spring+fair%21', 'spring fair!'],
  ['?source', ''],
  ['?source=fair&name=admin-app', 'admin-app-login'],
])('the address "%s" gives the lead source "%s"', (query, source) => {
  openPage(query)
  expect(getElement('select-lead-source').value).toBe(source)
})

test("the page explains why the form can't be sent", async () => {
  openPage()!.dispatchEvent(new Event('error'))
  await expect.poll(() => getVisibleText('trouble')).toContain('could not be loaded')

  // Without CRM_LEAD_URL, startContactPage returns before it starts the captcha, so nothing
  // enables the button that the page itself disables.
  useSettings({ CRM_LEAD_URL: '' })
  openPage()
  expect([getVisibleText('trouble'), getElement('formsubmit').disabled]).toEqual([
    expect.stringContaining('not set up'),
    true,
  ])
})

test('the feedback form sends trimmed values, and is emptied only if the service accepts them', async () => {
  const empty = { email: '', society_id: '', flat_no: '', phone_no: '', emailSubject: '', emailBody: '' }
  const fields = ['name', ...Object.keys(empty)].map((id) => `<input id="${id}">`).join('')
  document.body.innerHTML = `<section id="contact"><form id="contactform">${fields}<button id="button-send"></button>
    </form><p id="success"></p><p id="error"></p></section>`
  addFeedbackFormListeners()
  const getFormState = () => [
    getVisibleText('success'),
    getVisibleText('error'),
    getVisibleText('button-send'),
    getElement('name').value,
  ]

  const acceptAgain = demo.setReply('POST main/sendFeedback', refusal('Not now'))
  await fillAndPress('button-send', { name: ' Asha ' })
  expect(demo.requests[0]?.body).toEqual({ name: 'Asha', ...empty })
  // The field keeps its spaces because only the sent value is trimmed. The button had no text at
  // first, so "Submit" shows that the label was set after sending.
  expect(getFormState()).toEqual([undefined, 'Not now', 'Submit', ' Asha '])
  acceptAgain()
  await fillAndPress('button-send')
  expect(getFormState()).toEqual([expect.stringContaining('Thank you'), undefined, 'Submit', ''])
})
