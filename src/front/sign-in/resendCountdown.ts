import { getElement } from '../page'

const LABEL = 'Resend OTP'
const WAIT_SECONDS = 60

// The password reset and the first sign-in share one OTP form. It has a resend button for each, and shows only one.
let countdownTimer: ReturnType<typeof setInterval>
let hideTimer: ReturnType<typeof setTimeout>
let currentButton: HTMLButtonElement | undefined

/** Shows a resend button. It is disabled for a minute and shows the remaining seconds. */
export function disableResend(id: string): void {
  clearInterval(countdownTimer)
  clearTimeout(hideTimer)
  if (currentButton) currentButton.hidden = true
  const button = (currentButton = getElement<HTMLButtonElement>(id))
  Object.assign(button, { hidden: false, disabled: true, textContent: LABEL })

  let secondsLeft = WAIT_SECONDS
  countdownTimer = setInterval(() => {
    button.textContent = secondsLeft ? `${LABEL} in ${secondsLeft} sec` : LABEL
    button.disabled = secondsLeft > 0
    if (!secondsLeft--) clearInterval(countdownTimer)
  }, 1000)
}

/** Hides the resend button after five seconds. Called when the service has refused to send an OTP. */
export function hideResendLater(): void {
  hideTimer = setTimeout(() => currentButton && (currentButton.hidden = true), 5000)
}
