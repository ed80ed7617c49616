// The feedback form of pages that are deployed separately. No page of this package contains its elements.
import { getElement, getInputValue } from '../page'
import { sendFeedback, type FeedbackForm } from '../sendFeedback'

const FIELD_IDS = ['name', 'email', 'society_id', 'flat_no', 'phone_no', 'emailSubject', 'emailBody']

const FEEDBACK_FORM: FeedbackForm = {
  formId: 'contactform',
  buttonId: 'button-send',
  successId: 'success',
  errorId: 'error',
  sendingLabel: 'Sending E-Mail...',
  buttonLabel: 'Submit',
}

export function addFeedbackFormListeners(): void {
  getElement(FEEDBACK_FORM.buttonId).addEventListener('click', (event) => {
    event.preventDefault()
    getElement('contact').scrollIntoView({ behavior: 'smooth' })
    void sendFeedback(FEEDBACK_FORM, Object.fromEntries(FIELD_IDS.map((id) => [id, getInputValue(id)])))
  })
}
