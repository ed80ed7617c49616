import { element } from '../page'

const LABEL = 'Resend OTP'
const WAIT_SECONDS = 60

// The reset and the first sign-in share one OTP step, so only one of their two controls counts at a time.
let ticking: ReturnType<typeof setInterval>
let hiding: ReturnType<typeof setTimeout>
let control: HTMLButtonElement | undefined

/** Shows a resend control and keeps it disabled for a minute, counting down. */
export function disableResend(id: string): void {
  clearInterval(ticking)
  clearTimeout(hiding)
  if (control) control.hidden = true
  const button = (control = element<HTMLButtonElement>(id))
  Object.assign(button, { hidden: false, disabled: true, textContent: LABEL })

  let left = WAIT_SECONDS
  ticking = setInterval(() => {
    button.textContent = left ? `${LABEL} in ${left} sec` : LABEL
    button.disabled = left > 0
    if (!left--) clearInterval(ticking)
  }, 1000)
}

/** After a refusal there is nothing to send again. */
export function withdrawResend(): void {
  hiding = setTimeout(() => control && (control.hidden = true), 5000)
}
