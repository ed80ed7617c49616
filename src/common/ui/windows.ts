// Pages that open beside the app.
import { toAbsoluteUrl, toWebAddress } from '../http/address'
import { LANG } from '../language/texts'
import { toast } from '../toast'

/** Says so when the browser blocks it. */
function openWindow(address: string, name: string, features?: string): Window | null {
  const opened = window.open(address, name, features)
  if (!opened) toast('warning', LANG.WINDOW_BLOCKED)
  return opened
}

/** For a page that the app writes itself. */
export const openBlankWindow = (name: string, features?: string) => openWindow('', name, features)

/** Opens a page that cannot reach back into the app. Each gets a new window, since a detached one cannot be reused. */
function openDetached(address: string, features: string): Window | null {
  const opened = openWindow(address, '_blank', features)
  if (opened) opened.opener = null
  return opened
}

/** Shows a document or a page in a small window. What is no http(s) address is refused. */
export function openPopupWindow(address: unknown, features = 'width=800,height=600,left=10,top=10'): void {
  const safe = toWebAddress(address)
  if (safe) openDetached(safe, features)
  else toast('error', LANG.ADDRESS_CANNOT_BE_OPENED)
}

/** Posts a form whose answer opens in a window of its own. A list goes as `key[0]`, `key[1]` … */
export function openWindowWithPost(url: string, params: object, features: string): void {
  if (!toWebAddress(url)) return void toast('error', LANG.ADDRESS_CANNOT_BE_OPENED)
  const form = Object.assign(document.createElement('form'), { method: 'post', action: toAbsoluteUrl(url) })
  const add = (field: string, value: unknown) =>
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name: field, value: value ?? '' }))
  for (const [key, value] of Object.entries(params)) {
    if (Array.isArray(value)) value.forEach((one, at) => add(`${key}[${at}]`, one))
    else add(key, value)
  }
  openDetached('', features)?.document.body.appendChild(form).submit()
}

/** `helpQS` is the help page of the screen on view. */
export const help = { helpQS: 'how-can-we-get-started-on-dwellora/' }

/** Makes the help window search for `text`; with `exact`, open the page of that name. */
export function setHelpQueryString(text: string, exact = false): void {
  help.helpQS = exact ? text : `?s=${encodeURIComponent(text)}`
}

export function openHelp(pageURL: string, width: number, height: number): void {
  const [top, left] = [(screen.height - height) / 4, (screen.width - width) / 2]
  openPopupWindow(pageURL + help.helpQS, `resizable=yes, width=${width}, height=${height}, top=${top}, left=${left}`)
}
