import { ask, element, reasonOf, say, troubleOf } from './page'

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

  const reply = await ask('sendFeedback', message).catch((error: unknown) => {
    console.error(error)
    return { status: 'error' as const, message: troubleOf(error) }
  })
  const isAccepted = reply.status === 'success'
  Object.assign(button, { disabled: false, textContent: parts.label })
  say(parts.success, isAccepted && (reply.message || 'Your message was sent.'))
  say(parts.error, !isAccepted && reasonOf(reply))
  if (isAccepted) element<HTMLFormElement>(parts.form).reset()
  return isAccepted
}
