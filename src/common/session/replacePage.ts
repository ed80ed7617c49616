/** Replaces this page by another, so that Back does not return to it. */
export function replacePage(address: string): void {
  location.replace(new URL(address, location.href).href)
}

/** Only for the pages of the apps, which are one folder below the sign-in page. */
export const openSignIn = () => replacePage('../login.html')

/** Shows the sign-in form even if a session is stored. Open it in a new window, to keep the current input. */
export const SIGN_IN_AGAIN_PAGE = '../login.html?again'

export function askBeforeUnload(event: BeforeUnloadEvent): void {
  event.preventDefault()
  // Chromium before version 119 checks only this property.
  event.returnValue = true
}
