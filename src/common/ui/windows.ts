// Pages that open beside the app.
import { isBelow, isServiceAddress, withQuery, type Query } from '../http/address'
import { sessionQuery } from '../http/sessionQuery'
import { LANG } from '../language/texts'
import { settings } from '../settings'
import { toast } from './toast'

/** Says so when the browser blocks it. */
export function openBlankWindow(name: string, features?: string): Window | null {
  const opened = window.open('', name, features)
  if (!opened) toast('warning', LANG.WINDOW_BLOCKED)
  return opened
}

/** For downloads and pages that read the session from their address. Only configured hosts are given it. */
export function openWithSession(address: string, query: Query = {}): void {
  const isOurs =
    isServiceAddress(address) || [settings.DRS_URL, settings.VMS_UI_URL].some((page) => isBelow(address, page))
  window.open(withQuery(address, { ...query, ...(isOurs && sessionQuery()) }), '_blank', 'noreferrer')
}

/** Posts a form whose answer opens in the window `name`. A list goes as `key[0]`, `key[1]` … */
export function openWindowWithPost(url: string, params: object, features: string, name: string): void {
  if (!openBlankWindow(name, features)) return
  const form = Object.assign(document.createElement('form'), { method: 'post', action: url, target: name })
  const add = (field: string, value: unknown) =>
    form.append(Object.assign(document.createElement('input'), { type: 'hidden', name: field, value: value ?? '' }))
  for (const [key, value] of Object.entries(params)) {
    if (Array.isArray(value)) value.forEach((one, at) => add(`${key}[${at}]`, one))
    else add(key, value)
  }
  document.body.append(form)
  form.submit()
  form.remove()
}

/** `helpQS` is the help page of the screen on view. */
export const help = { helpQS: 'how-can-we-get-started-on-dwellora/' }

export function openHelp(pageURL: string, title: string, width: number, height: number): void {
  const [top, left] = [(screen.height - height) / 4, (screen.width - width) / 2]
  window.open(pageURL + help.helpQS, title, `resizable=yes, width=${width}, height=${height}, top=${top}, left=${left}`)
}
