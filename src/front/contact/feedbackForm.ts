// A message to the team through the main API, for a page that carries these elements. None of this package does.
import { element, getInputValue } from '../page'
import { sendFeedback, type FeedbackForm } from '../sendFeedback'

const FIELDS = ['name', 'email', 'society_id', 'flat_no', 'phone_no', 'emailSubject', 'emailBody']

const FORM: FeedbackForm = {
  form: 'contactform',
  button: 'button-send',
  success: 'success',
  error: 'error',
  sending: 'Sending E-Mail...',
  label: 'Submit',
}

export function bindFeedbackForm(): void {
  element(FORM.button).addEventListener('click', (event) => {
    event.preventDefault()
    element('contact').scrollIntoView({ behavior: 'smooth' })
    void sendFeedback(FORM, Object.fromEntries(FIELDS.map((id) => [id, getInputValue(id)])))
  })
}
