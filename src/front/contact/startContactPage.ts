// Sends a visitor's message to the operator's CRM as an ordinary form post. The visitor must solve a captcha first.
import { toAbsoluteUrl } from '@/common/http/address'
import { loadScript } from '@/common/phone/loadScript'
import { replacePage } from '@/common/session/replacePage'
import { settings } from '@/common/settings'
import { adminAppLogo, isForAdminApp } from '../branding/adminApp'
import { getElement, showMessage } from '../page'
import { showProblemAndGetValidity, getFormField, type Field } from '../fieldProblems'

declare global {
  interface Window {
    /** The captcha's script calls this after the visitor has solved the captcha. */
    rccallback?: () => void
  }
}

/** The labels of the required fields, by the field names of the CRM. The fields are checked in this order. */
const REQUIRED_FIELDS = { 'Last Name': 'Name', Phone: 'Phone', Email: 'Email', Description: 'Your Message' }

const NOT_SET_UP_TEXT = 'This contact form is not set up yet. Please ask your administrator for help.'
const CAPTCHA_FAILED_TEXT =
  'The check that you are a person could not be loaded. Check your connection and reload the page.'

export function startContactPage(): void {
  // If the page was opened from a link in an e-mail, there is no previous page. The button then opens the sign-in page.
  getElement('back').addEventListener('click', () => (history.length > 1 ? history.back() : replacePage('login.html')))
  if (settings.BRANDING_URL) getElement<HTMLImageElement>('logo').src = adminAppLogo()
  if (!settings.CRM_LEAD_URL || !settings.CAPTCHA_SCRIPT_URL) return showMessage('trouble', NOT_SET_UP_TEXT)

  const form = getElement<HTMLFormElement>('lead-form')
  prepareCrmForm(form)
  form.addEventListener('submit', (event) => {
    const isComplete = Object.entries(REQUIRED_FIELDS).every(([name, label]) => {
      const field = getFormField(form, name)
      return showProblemAndGetValidity(field, getProblemText(field, label))
    })
    if (isComplete) getElement('formsubmit').disabled = true
    else event.preventDefault()
  })
  startCaptcha()
}

function prepareCrmForm(form: HTMLFormElement): void {
  form.action = settings.CRM_LEAD_URL
  form.method = 'post'
  const values = {
    xnQsjsdp: settings.CRM_ACCOUNT,
    xmIwtLD: settings.CRM_FORM,
    actionType: settings.CRM_ACTION_TYPE,
    returnURL: `${toAbsoluteUrl(settings.PRODUCT_SITE_URL || 'login.html')}#contact-us`,
  }
  for (const [name, value] of Object.entries(values)) getFormField(form, name).value = value
  const source = getLeadSource()
  Object.assign(getElement('leadsource'), { value: source, textContent: source })
}

function getLeadSource(): string {
  if (isForAdminApp()) return 'admin-app-login'
  return new URLSearchParams(location.search).get('source') ?? 'admin-web-login'
}

/** Checks a required field, because the browser's own check accepts a field that contains only spaces. */
function getProblemText(field: Field, label: string): string | false {
  const isEmpty = !field.value.trim()
  if (field.type === 'file') return isEmpty && 'Please select a file to upload.'
  if (field.type === 'checkbox') return !(field as HTMLInputElement).checked && `Please accept  ${label}`
  if (field.tagName === 'SELECT' && field.value === '-None-') return `${label} cannot be none.`
  return isEmpty && `${label} cannot be empty.`
}

function startCaptcha(): void {
  const widget = getElement('recap')
  widget.className = settings.CAPTCHA_CLASS
  widget.dataset.sitekey = settings.CAPTCHA_SITE_KEY
  window.rccallback = () => {
    getElement('formsubmit').disabled = false
    if (getElement('privacyTool')) widget.setAttribute('captcha-verified', 'true')
  }
  loadScript(settings.CAPTCHA_SCRIPT_URL).catch(() => showMessage('trouble', CAPTCHA_FAILED_TEXT))
}
