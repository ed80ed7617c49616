// Helpers for pages without a framework: for elements, views and requests.
import type { ApiReply } from '@/common/http/reply'
import { request, RequestFailedError } from '@/common/http/request'
import { settings } from '@/common/settings'

export const UNREADABLE_REPLY_TEXT = 'There is a problem with the server. Please try again later.'
export const UNREACHABLE_SERVICE_TEXT = "The server can't be reached. Check your internet connection and try again."

export const getElement = <T extends HTMLElement = HTMLInputElement>(id: string) => document.getElementById(id) as T

export const getInputValue = (id: string) => getElement(id).value.trim()

export const show = (...ids: string[]) => ids.forEach((id) => (getElement(id).hidden = false))

export const hide = (...ids: string[]) => ids.forEach((id) => (getElement(id).hidden = true))

export function showMessage(id: string, text: string | undefined | false): void {
  getElement(id).textContent = text || ''
  getElement(id).hidden = !text
}

/** Finds elements only inside the sign-in box, because the public site also has other forms. */
const findInSignInBox = (selector: string) => getElement('sign-in').querySelectorAll<HTMLElement>(selector)

export const clearMessages = () => findInSignInBox('p.notice, .problem').forEach(({ id }) => showMessage(id, ''))

export function createElement<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]>,
) {
  return Object.assign(document.createElement(tag), properties)
}

const hideInSignInBox = (selector: string) => findInSignInBox(selector).forEach(({ id }) => hide(id))

export function showView(id: string): void {
  clearMessages()
  hideInSignInBox('.view, #resend-otp')
  show(id)
  getElement(id).querySelector<HTMLElement>('input, button')?.focus()
}

/** The step of the sign-in that is running, for example sending an OTP. Only one step can run at a time. */
let runningStep: object | undefined

/**
 * Marks the page as busy while a step is running. Pass undefined to end or cancel the step. `requestUnlessCancelled`
 * then ignores a late reply.
 */
export function setRunningStep(step: object | undefined): void {
  runningStep = step
  document.body.setAttribute('aria-busy', String(Boolean(step)))
  hideInSignInBox('.busy')
}

/** Prevents a double click from sending two requests. */
export async function runStepIfNoneRunning(step: () => unknown): Promise<void> {
  if (runningStep) return
  setRunningStep({})
  try {
    await step()
  } catch (error) {
    console.error(error)
    showMessage('login_error', getErrorText(error))
  } finally {
    setRunningStep(undefined)
  }
}

export const getErrorText = (error: unknown) =>
  error instanceof RequestFailedError && error.reason === 'unreachable'
    ? UNREACHABLE_SERVICE_TEXT
    : UNREADABLE_REPLY_TEXT

/**
 * Links change the view even while a request is pending. The hint of a field disappears when the person uses the field.
 */
export function addLinkAndFieldListeners(): void {
  findInSignInBox('[data-show]').forEach((link) =>
    link.addEventListener('click', () => {
      setRunningStep(undefined)
      showView(link.dataset.show!)
    }),
  )
  findInSignInBox('[aria-describedby]').forEach((field) => {
    field.onfocus = field.oninput = () => hide(field.getAttribute('aria-describedby')!)
  })
}

export function onSubmitOrClick(id: string, step: () => unknown): void {
  getElement(id).addEventListener(getElement(id).tagName === 'FORM' ? 'submit' : 'click', (event) => {
    event.preventDefault()
    void runStepIfNoneRunning(step)
  })
}

export async function showWhilePending<T>(id: string, promise: Promise<T>): Promise<T> {
  show(id)
  return promise.finally(() => hide(id))
}

/** Sends fields as a form-encoded POST, in which lists are named "name[]". Without fields it sends a GET. */
export async function requestMainApi<T = unknown, Top = object>(
  path: string,
  fields?: object,
): Promise<ApiReply<T> & Top> {
  const body =
    fields && new URLSearchParams(Object.entries(fields).flatMap(([name, value]) => toFormEntries(name, value)))
  const replyPromise = request<ApiReply<T> & Top>(body ? 'POST' : 'GET', settings.SERVER_URL + path, { body })
  return replyPromise.catch((error: Partial<RequestFailedError>) => {
    // A refusal can have an HTTP error status, but its message is still the best text to show.
    const refusal = error.body as (ApiReply<T> & Top) | undefined
    if (refusal?.status === 'error') return refusal
    throw error
  })
}

/**
 * Sends a request for the running step of the sign-in. If the step is cancelled before the reply arrives, the promise
 * never resolves, so the code after `await` doesn't run.
 */
export function requestUnlessCancelled<T = unknown, Top = object>(
  path: string,
  fields?: object,
): Promise<ApiReply<T> & Top> {
  const step = runningStep
  return requestMainApi<T, Top>(path, fields).finally(() => step === runningStep || new Promise(() => {}))
}

function toFormEntries(name: string, value: unknown): string[][] {
  // Fields of a record in a list get a number, as in `items[0][price]`. The number shows which fields belong to the
  // same record.
  if (Array.isArray(value))
    return value.flatMap((item, index) => toFormEntries(`${name}[${Object(item) === item ? index : ''}]`, item))
  if (!value || typeof value !== 'object') return [[name, String(value ?? '')]]
  return Object.entries(value).flatMap(([key, member]) => toFormEntries(`${name}[${key}]`, member))
}

export const getRefusalText = (reply: ApiReply) => reply.message || UNREADABLE_REPLY_TEXT
