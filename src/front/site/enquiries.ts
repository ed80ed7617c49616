// The three forms of the public site: contact, partner enquiry and referral. Values are sent exactly as typed.
import { getElement } from '../page'
import { showProblemAndGetValidity, getFormField } from '../fieldProblems'
import { sendFeedback } from '../sendFeedback'
import { addContactModeListeners, setContactMode } from './contactModes'

type Values = Record<string, string>

interface Enquiry {
  /** The ids of the form's elements begin with this name: `<name>-form`, `-send`, `-success` and `-error`. */
  name: string
  buttonLabel: string
  /** The required fields, in the order in which they are checked. */
  requiredFields: string[]
  /** At least one field of each pair is required. The first field's `aria-describedby` is the id of the pair's hint. */
  pairsWithOneRequired?: [string, string][]
  /** Creates the message from the form's values. Default: the values themselves. */
  createMessage?: (values: Values) => Values
  onAccepted?: () => void
}

const ENQUIRIES: Enquiry[] = [
  {
    name: 'contact',
    buttonLabel: 'Submit',
    requiredFields: ['name', 'flat_no', 'email', 'phone_no', 'emailSubject', 'emailBody'],
    // In the mode "referral", this form hides some required fields, which are empty after sending. So return to the
    // normal mode, which shows them.
    onAccepted: () => setContactMode('contact'),
  },
  { name: 'partner', buttonLabel: 'Submit', requiredFields: ['name', 'email', 'phone_no', 'emailBody'] },
  {
    name: 'referral',
    buttonLabel: 'Refer',
    requiredFields: ['name', 'emailSubject', 'flat_no'],
    pairsWithOneRequired: [
      ['phone_no', 'email'],
      ['referredPhone', 'referredEmail'],
    ],
    createMessage: createReferralMessage,
  },
]

function createReferralMessage({ referredPhone, referredEmail, remarks, ...referrer }: Values): Values {
  const phone = referredPhone && `Referral Phone No :${referredPhone},`
  const email = referredEmail && `Referral Email :${referredEmail},`
  return { ...referrer, emailBody: `${phone} ${email}  Remarks : ${remarks}` }
}

export function addEnquiryFormListeners(): void {
  addContactModeListeners()
  for (const enquiry of ENQUIRIES) {
    const form = getElement<HTMLFormElement>(`${enquiry.name}-form`)
    form.addEventListener('submit', (event) => {
      event.preventDefault()
      if (validateAndShowProblems(form, enquiry)) void sendEnquiry(form, enquiry)
    })
    for (const name of enquiry.requiredFields) {
      const field = getFormField(form, name)
      field.addEventListener('input', () => showProblemAndGetValidity(field, false))
    }
  }
}

function validateAndShowProblems(
  form: HTMLFormElement,
  { requiredFields, pairsWithOneRequired = [] }: Enquiry,
): boolean {
  const isEmpty = (name: string) => !getFormField(form, name).value
  return (
    requiredFields.every((name) =>
      showProblemAndGetValidity(getFormField(form, name), isEmpty(name) && 'This field is required.'),
    ) &&
    pairsWithOneRequired.every((pair) => {
      const [first, isMissing] = [getFormField(form, pair[0]), pair.every(isEmpty)]
      getElement(first.getAttribute('aria-describedby')!).classList.toggle('problem', isMissing)
      first.setAttribute('aria-invalid', String(isMissing))
      if (isMissing) first.focus()
      return !isMissing
    })
  )
}

async function sendEnquiry(
  form: HTMLFormElement,
  { name, buttonLabel, createMessage, onAccepted }: Enquiry,
): Promise<void> {
  const values = Object.fromEntries(new FormData(form)) as Values
  const ids = {
    formId: form.id,
    buttonId: `${name}-send`,
    successId: `${name}-success`,
    errorId: `${name}-error`,
  }
  if (
    await sendFeedback({ ...ids, buttonLabel, sendingLabel: 'Request Sending...' }, createMessage?.(values) ?? values)
  )
    onAccepted?.()
}
