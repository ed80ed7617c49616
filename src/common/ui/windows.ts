// Pages that open beside the app.
import { LANG } from '../language/texts'
import { toast } from '../toast'

/** Says so when the browser blocks it. */
export function openBlankWindow(name: string, features?: string): Window | null {
  const opened = window.open('', name, features)
  if (!opened) toast('warning', LANG.WINDOW_BLOCKED)
  return opened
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

/** Makes the help window search for `text`; with `exact`, open the page of that name. */
export function setHelpQueryString(text: string, exact = false): void {
  help.helpQS = exact ? text : `?s=${encodeURIComponent(text)}`
}

export function openHelp(pageURL: string, title: string, width: number, height: number): void {
  const [top, left] = [(screen.height - height) / 4, (screen.width - width) / 2]
  window.open(pageURL + help.helpQS, title, `resizable=yes, width=${width}, height=${height}, top=${top}, left=${left}`)
}
