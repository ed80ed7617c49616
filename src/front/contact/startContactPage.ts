// Hands a visitor's message to the operator's CRM as an ordinary form post, behind a captcha.
import { toAbsoluteUrl } from '@/common/http/address'
import { loadScript } from '@/common/phone/loadScript'
import { replacePage } from '@/common/session/leave'
import { settings } from '@/common/settings'
import { adminAppLogo, isForAdminApp } from '../branding/adminApp'
import { element, showMessage } from '../page'
import { check, getFormField, type Field } from '../problems'

declare global {
  interface Window {
    /** The captcha calls this when it is solved. */
    rccallback?: () => void
  }
}

/** The labels of the fields that must be filled, by the CRM's names, in the order in which they are checked. */
const MANDATORY = { 'Last Name': 'Name', Phone: 'Phone', Email: 'Email', Description: 'Your Message' }

const NOT_SET_UP = 'This contact form is not set up yet. Please ask your administrator for help.'
const NO_CAPTCHA = 'The check that you are a person could not be loaded. Check your connection and reload the page.'

export function startContactPage(): void {
  // Opened from a link in an e-mail, the page has nothing to go back to.
  element('back').addEventListener('click', () => (history.length > 1 ? history.back() : replacePage('login.html')))
  if (settings.BRANDING_URL) element<HTMLImageElement>('logo').src = adminAppLogo()
  if (!settings.CRM_LEAD_URL || !settings.CAPTCHA_SCRIPT_URL) return showMessage('trouble', NOT_SET_UP)

  const form = element<HTMLFormElement>('lead-form')
  addressToCrm(form)
  form.addEventListener('submit', (event) => {
    const isComplete = Object.entries(MANDATORY).every(([name, label]) => {
      const field = getFormField(form, name)
      return check(field, problemOf(field, label))
    })
    if (isComplete) element('formsubmit').disabled = true
    else event.preventDefault()
  })
  startCaptcha()
}

function addressToCrm(form: HTMLFormElement): void {
  form.action = settings.CRM_LEAD_URL
  form.method = 'post'
  const values = {
    xnQsjsdp: settings.CRM_ACCOUNT,
    xmIwtLD: settings.CRM_FORM,
    actionType: settings.CRM_ACTION_TYPE,
    returnURL: `${toAbsoluteUrl(settings.PRODUCT_SITE_URL || 'login.html')}#contact-us`,
  }
  for (const [name, value] of Object.entries(values)) getFormField(form, name).value = value
  const source = leadSource()
  Object.assign(element('leadsource'), { value: source, textContent: source })
}

function leadSource(): string {
  if (isForAdminApp()) return 'admin-app-login'
  return new URLSearchParams(location.search).get('source') ?? 'admin-web-login'
}

/** The browser refuses an empty field by itself, but not one of blanks. */
function problemOf(field: Field, label: string): string | false {
  const isEmpty = !field.value.trim()
  if (field.type === 'file') return isEmpty && 'Please select a file to upload.'
  if (field.type === 'checkbox') return !(field as HTMLInputElement).checked && `Please accept  ${label}`
  if (field.tagName === 'SELECT' && field.value === '-None-') return `${label} cannot be none.`
  return isEmpty && `${label} cannot be empty.`
}

function startCaptcha(): void {
  const widget = element('recap')
  widget.className = settings.CAPTCHA_CLASS
  widget.dataset.sitekey = settings.CAPTCHA_SITE_KEY
  window.rccallback = () => {
    element('formsubmit').disabled = false
    if (element('privacyTool')) widget.setAttribute('captcha-verified', 'true')
  }
  loadScript(settings.CAPTCHA_SCRIPT_URL).catch(() => showMessage('trouble', NO_CAPTCHA))
}
