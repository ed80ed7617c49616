// The contact form also asks for a demo and takes a short referral. Links choose which.
import { element, showMessage } from '../page'
import { check, getFormField, type Field } from '../problems'

const MESSAGE = 'Your Message (required)'
const EXAMPLE = '*** Refer To :- Lakeview Residency, Pune, 9800000000, office@lakeview.example'

/** `values` are what the fields start with; a referral keeps them out of sight. */
const MODES = {
  contact: { button: 'Submit', placeholder: MESSAGE, values: { emailSubject: '', flat_no: '', email: '' } },
  demo: {
    button: 'Request for Demo',
    placeholder: MESSAGE,
    values: { emailSubject: 'Requesting for demo', flat_no: '', email: '' },
  },
  referral: {
    button: 'Refer',
    placeholder: EXAMPLE,
    values: { emailSubject: 'Refer to society', flat_no: 'Referral', email: 'Referral society' },
  },
}

type Mode = keyof typeof MODES

export function bindContactModes(): void {
  document.querySelectorAll<HTMLElement>('[data-mode]').forEach((link) => {
    link.addEventListener('click', () => {
      const mode = link.dataset.mode as Mode
      setContactMode(mode)
      if (mode !== 'referral') for (const id of ['contact-success', 'contact-error']) showMessage(id, '')
    })
  })
}

export function setContactMode(mode: Mode): void {
  const { button, placeholder, values } = MODES[mode]
  const form = element<HTMLFormElement>('contact-form')
  element('contact-heading').hidden = mode !== 'contact'
  element('demo-heading').hidden = mode === 'contact'
  element('contact-send').textContent = button
  getFormField(form, 'emailBody').setAttribute('placeholder', placeholder)
  for (const [name, value] of Object.entries(values)) {
    const field = getFormField(form, name)
    field.value = value
    field.parentElement!.hidden = mode === 'referral'
  }
  form.querySelectorAll<Field>('[aria-describedby]').forEach((field) => check(field, false))
}
