// The contact form is also used to request a demo or to recommend a new customer, depending on the clicked link.
import { getElement, showMessage } from '../page'
import { showProblemAndGetValidity, getFormField, type Field } from '../fieldProblems'

const MESSAGE_PLACEHOLDER = 'Your Message (required)'
const REFERRAL_PLACEHOLDER = '*** Refer To :- Lakeview Residency, Pune, 9800000000, office@lakeview.example'

/** `values` has the initial values of three fields. The mode "referral" hides these three. */
const MODES = {
  contact: {
    buttonLabel: 'Submit',
    placeholder: MESSAGE_PLACEHOLDER,
    values: { emailSubject: '', flat_no: '', email: '' },
  },
  demo: {
    buttonLabel: 'Request for Demo',
    placeholder: MESSAGE_PLACEHOLDER,
    values: { emailSubject: 'Requesting for demo', flat_no: '', email: '' },
  },
  referral: {
    buttonLabel: 'Refer',
    placeholder: REFERRAL_PLACEHOLDER,
    values: { emailSubject: 'Refer to society', flat_no: 'Referral', email: 'Referral society' },
  },
}

type Mode = keyof typeof MODES

export function addContactModeListeners(): void {
  document.querySelectorAll<HTMLElement>('[data-mode]').forEach((link) => {
    link.addEventListener('click', () => {
      const mode = link.dataset.mode as Mode
      setContactMode(mode)
      if (mode !== 'referral') for (const id of ['contact-success', 'contact-error']) showMessage(id, '')
    })
  })
}

export function setContactMode(mode: Mode): void {
  const { buttonLabel, placeholder, values } = MODES[mode]
  const form = getElement<HTMLFormElement>('contact-form')
  getElement('contact-heading').hidden = mode !== 'contact'
  getElement('demo-heading').hidden = mode === 'contact'
  getElement('contact-send').textContent = buttonLabel
  getFormField(form, 'emailBody').setAttribute('placeholder', placeholder)
  for (const [name, value] of Object.entries(values)) {
    const field = getFormField(form, name)
    field.value = value
    field.parentElement!.hidden = mode === 'referral'
  }
  form.querySelectorAll<Field>('[aria-describedby]').forEach((field) => showProblemAndGetValidity(field, false))
}
