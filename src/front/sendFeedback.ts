import { requestMainApi, element, getRefusalText, showMessage, getErrorText } from './page'

/** A form that sends a message to the operator's team: the ids of its elements, and what its button says. */
export interface FeedbackForm {
  form: string
  button: string
  success: string
  error: string
  sending: string
  label: string
}

/** Sends once, however often the button is pressed. Only an accepted message empties the form, and answers true. */
export async function sendFeedback(parts: FeedbackForm, message: Record<string, string>): Promise<boolean> {
  const button = element<HTMLButtonElement>(parts.button)
  if (button.disabled) return false
  Object.assign(button, { disabled: true, textContent: parts.sending })

  const reply = await requestMainApi('sendFeedback', message).catch((error: unknown) => {
    console.error(error)
    return { status: 'error' as const, message: getErrorText(error) }
  })
  const isAccepted = reply.status === 'success'
  Object.assign(button, { disabled: false, textContent: parts.label })
  showMessage(parts.success, isAccepted && (reply.message || 'Your message was sent.'))
  showMessage(parts.error, !isAccepted && getRefusalText(reply))
  if (isAccepted) element<HTMLFormElement>(parts.form).reset()
  return isAccepted
}
