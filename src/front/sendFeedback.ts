/*
 * Sends one feedback form through the main API and shows the outcome as a success or an error
 * message. The button is the lock: it is disabled before the request starts and enabled once the
 * outcome is known.
 */
import { requestMainApi, getElement, getRefusalText, showMessage, getErrorText } from './page'

export interface FeedbackForm {
  formId: string
  buttonId: string
  successId: string
  errorId: string
  sendingLabel: string
  buttonLabel: string
}

/** Sends a message once, even after a double click. Returns true and empties the form if the service accepts it. */
export async function sendFeedback(feedbackForm: FeedbackForm, message: Record<string, string>): Promise<boolean> {
  const button = getElement<HTMLButtonElement>(feedbackForm.buttonId)
  if (button.disabled) return false
  Object.assign(button, { disabled: true, textContent: feedbackForm.sendingLabel })

  // A failed request is turned into a reply with status "error". The lines below then handle it
  // like a refusal, and the button can't stay disabled.
  const reply = await requestMainApi('sendFeedback', message).catch((error: unknown) => {
    console.error(error)
    return { status: 'error' as const, message: getErrorText(error) }
  })
  const isAccepted = reply.status === 'success'
  Object.assign(button, { disabled: false, textContent: feedbackForm.buttonLabel })
  showMessage(feedbackForm.successId, isAccepted && (reply.message || 'Your message was sent.'))
  showMessage(feedbackForm.errorId, !isAccepted && getRefusalText(reply))
  if (isAccepted) getElement<HTMLFormElement>(feedbackForm.formId).reset()
  return isAccepted
}
