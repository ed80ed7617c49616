import { getElement } from '../page'

const LABEL = 'Resend OTP'
const WAIT_SECONDS = 60

// The resend buttons of the password reset and of the first sign-in share these variables, because only one is visible.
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
