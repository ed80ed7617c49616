// The site's three forms: contact, partner enquiry and referral. Values go as they were typed.
import { element } from '../page'
import { check, getFormField } from '../problems'
import { sendFeedback } from '../sendFeedback'
import { bindContactModes, setContactMode } from './contactModes'

type Values = Record<string, string>

interface Enquiry {
  /** Its elements are `<name>-form`, `-send`, `-success` and `-error`. */
  name: string
  label: string
  /** The fields that must be filled, in the order in which they are checked. */
  required: string[]
  /** Pairs of which one must be filled. The first of each names the note that they share. */
  eitherOf?: [string, string][]
  /** Default: the form's fields. */
  message?: (values: Values) => Values
  accepted?: () => void
}

const ENQUIRIES: Enquiry[] = [
  {
    name: 'contact',
    label: 'Submit',
    required: ['name', 'flat_no', 'email', 'phone_no', 'emailSubject', 'emailBody'],
    // Back to the plain form: sending has emptied the fields that a referral hides, and nobody could fill them.
    accepted: () => setContactMode('contact'),
  },
  { name: 'partner', label: 'Submit', required: ['name', 'email', 'phone_no', 'emailBody'] },
  {
    name: 'referral',
    label: 'Refer',
    required: ['name', 'emailSubject', 'flat_no'],
    eitherOf: [
      ['phone_no', 'email'],
      ['referredPhone', 'referredEmail'],
    ],
    message: referralMessage,
  },
]

function referralMessage({ referredPhone, referredEmail, remarks, ...referrer }: Values): Values {
  const phone = referredPhone && `Referral Phone No :${referredPhone},`
  const email = referredEmail && `Referral Email :${referredEmail},`
  return { ...referrer, emailBody: `${phone} ${email}  Remarks : ${remarks}` }
}

export function bindEnquiries(): void {
  bindContactModes()
  for (const enquiry of ENQUIRIES) {
    const form = element<HTMLFormElement>(`${enquiry.name}-form`)
    form.addEventListener('submit', (event) => {
      event.preventDefault()
      if (isComplete(form, enquiry)) void send(form, enquiry)
    })
    for (const name of enquiry.required) {
      const field = getFormField(form, name)
      field.addEventListener('input', () => check(field, false))
    }
  }
}

function isComplete(form: HTMLFormElement, { required, eitherOf = [] }: Enquiry): boolean {
  const isEmpty = (name: string) => !getFormField(form, name).value
  return (
    required.every((name) => check(getFormField(form, name), isEmpty(name) && 'This field is required.')) &&
    eitherOf.every((pair) => {
      const [first, isMissing] = [getFormField(form, pair[0]), pair.every(isEmpty)]
      element(first.getAttribute('aria-describedby')!).classList.toggle('problem', isMissing)
      first.setAttribute('aria-invalid', String(isMissing))
      if (isMissing) first.focus()
      return !isMissing
    })
  )
}

async function send(form: HTMLFormElement, { name, label, message, accepted }: Enquiry): Promise<void> {
  const values = Object.fromEntries(new FormData(form)) as Values
  const ids = { form: form.id, button: `${name}-send`, success: `${name}-success`, error: `${name}-error` }
  if (await sendFeedback({ ...ids, label, sending: 'Request Sending...' }, message?.(values) ?? values)) accepted?.()
}
