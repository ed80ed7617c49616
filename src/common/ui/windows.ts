import { toAbsoluteUrl, toWebAddress } from '../http/address'
import { LANG } from '../language/texts'
import { toast } from '../toast'

function openWindow(address: string, name: string, features?: string): Window | null {
  const newWindow = window.open(address, name, features)
  if (!newWindow) toast('warning', LANG.WINDOW_BLOCKED)
  return newWindow
}

/** Opens an empty window, for content that the app writes itself. */
export const openBlankWindow = (name: string, features?: string) => openWindow('', name, features)

/**
 * Opens a page that can't access the app's window, because the page's `opener` is removed. Each call opens a new
 * window, because the browser can't find a window without an `opener` by its name.
 */
function openWithoutOpener(address: string, features: string): Window | null {
  const newWindow = openWindow(address, '_blank', features)
  if (newWindow) newWindow.opener = null
  return newWindow
}

/** Opens a document or a page in a small window. Only http(s) addresses are accepted. */
export function openPopupWindow(address: unknown, features = 'width=800,height=600,left=10,top=10'): void {
  const webAddress = toWebAddress(address)
  if (webAddress) openWithoutOpener(webAddress, features)
  else toast('error', LANG.ADDRESS_CANNOT_BE_OPENED)
}

/** Posts a form and opens the response in a new window. A list is sent as `key[0]`, `key[1]` … */
export function openWindowWithPost(url: string, params: object, features: string): void {
  if (!toWebAddress(url)) return void toast('error', LANG.ADDRESS_CANNOT_BE_OPENED)
  const form = Object.assign(document.createElement('form'), { method: 'post', action: toAbsoluteUrl(url) })
  const addInput = (field: string, value: unknown) =>
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name: field, value: value ?? '' }))
  for (const [key, value] of Object.entries(params)) {
    if (Array.isArray(value)) value.forEach((one, at) => addInput(`${key}[${at}]`, one))
    else addInput(key, value)
  }
  openWithoutOpener('', features)?.document.body.appendChild(form).submit()
}

/** `helpQS` is the current screen's help page, relative to the address of the help site. */
export const help = { helpQS: 'how-can-we-get-started-on-dwellora/' }

/** Sets what the help window will open: a search for `text` or, with `exact`, the page with this name. */
export function setHelpQueryString(text: string, exact = false): void {
  help.helpQS = exact ? text : `?s=${encodeURIComponent(text)}`
}

export function openHelp(pageURL: string, width: number, height: number): void {
  const [top, left] = [(screen.height - height) / 4, (screen.width - width) / 2]
  openPopupWindow(pageURL + help.helpQS, `resizable=yes, width=${width}, height=${height}, top=${top}, left=${left}`)
}
