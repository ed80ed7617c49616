// Elements, views and requests of a page without a framework.
import type { ApiReply } from '@/common/http/reply'
import { request, RequestFailedError } from '@/common/http/request'
import { settings } from '@/common/settings'

export const UNREADABLE = 'The service gave an answer that we could not use. Please try again later.'
export const UNREACHABLE = "The service can't be reached. Check your connection and try again."

export const element = <T extends HTMLElement = HTMLInputElement>(id: string) => document.getElementById(id) as T

export const getInputValue = (id: string) => element(id).value.trim()

export const show = (...ids: string[]) => ids.forEach((id) => (element(id).hidden = false))

export const hide = (...ids: string[]) => ids.forEach((id) => (element(id).hidden = true))

/** Fills a message area, always as text, and shows it unless there is nothing to say. */
export function showMessage(id: string, text: string | undefined | false): void {
  element(id).textContent = text || ''
  element(id).hidden = !text
}

/** The sign-in flows keep to their box: a public page has other forms beside it. */
const inBox = (selector: string) => element('sign-in').querySelectorAll<HTMLElement>(selector)

export const clearMessages = () => inBox('p.notice, .problem').forEach(({ id }) => showMessage(id, ''))

export function create<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]>,
) {
  return Object.assign(document.createElement(tag), properties)
}

const hideInBox = (selector: string) => inBox(selector).forEach(({ id }) => hide(id))

export function showView(id: string): void {
  clearMessages()
  hideInBox('.view, #resend-otp')
  show(id)
  element(id).querySelector<HTMLElement>('input, button')?.focus()
}

/** The step that waits for the service. */
let underWay: object | undefined

/** Without a step, the person waits no longer: the last one never goes on, whatever the service answers. */
export function setRunningStep(step?: object): void {
  underWay = step
  document.body.setAttribute('aria-busy', String(Boolean(step)))
  hideInBox('.busy')
}

/** Runs a step, unless another is still waiting for the service: a double press sends once. */
export async function runStep(step: () => unknown): Promise<void> {
  if (underWay) return
  setRunningStep({})
  try {
    await step()
  } catch (error) {
    console.error(error)
    showMessage('login_error', getErrorText(error))
  } finally {
    setRunningStep()
  }
}

export const getErrorText = (error: unknown) =>
  error instanceof RequestFailedError && error.reason === 'unreachable' ? UNREACHABLE : UNREADABLE

/** Links switch views, also while a step gets no answer. A field's hint goes when the person turns to the field. */
export function bindViews(): void {
  inBox('[data-show]').forEach((link) =>
    link.addEventListener('click', () => {
      setRunningStep()
      showView(link.dataset.show!)
    }),
  )
  inBox('[aria-describedby]').forEach((field) => {
    field.onfocus = field.oninput = () => hide(field.getAttribute('aria-describedby')!)
  })
}

/** Gives a form its submit step, or a button its click step. */
export function bindStep(id: string, step: () => unknown): void {
  element(id).addEventListener(element(id).tagName === 'FORM' ? 'submit' : 'click', (event) => {
    event.preventDefault()
    void runStep(step)
  })
}

export async function showDuring<T>(id: string, work: Promise<T>): Promise<T> {
  show(id)
  return work.finally(() => hide(id))
}

/** Asks the main API: with fields a form-encoded POST, where a list goes as "name[]"; without, a GET. */
export async function requestMainApi<T = unknown, Top = object>(
  path: string,
  fields?: object,
): Promise<ApiReply<T> & Top> {
  const body = fields && new URLSearchParams(Object.entries(fields).flatMap(([name, value]) => encode(name, value)))
  const asked = request<ApiReply<T> & Top>(body ? 'POST' : 'GET', settings.SERVER_URL + path, { body })
  return asked.catch((error: Partial<RequestFailedError>) => {
    // A refusal may come with an error status; its message is still the best thing to show.
    const refusal = error.body as (ApiReply<T> & Top) | undefined
    if (refusal?.status === 'error') return refusal
    throw error
  })
}

/** Asks for a step. Once that was left, no answer comes. */
export function requestForStep<T = unknown, Top = object>(path: string, fields?: object): Promise<ApiReply<T> & Top> {
  const step = underWay
  return requestMainApi<T, Top>(path, fields).finally(() => step === underWay || new Promise(() => {}))
}

function encode(name: string, value: unknown): string[][] {
  // The fields of a record in a list are kept together by its number.
  if (Array.isArray(value)) return value.flatMap((one, n) => encode(`${name}[${Object(one) === one ? n : ''}]`, one))
  if (!value || typeof value !== 'object') return [[name, String(value ?? '')]]
  return Object.entries(value).flatMap(([key, one]) => encode(`${name}[${key}]`, one))
}

/** Why the service refused; a refusal without words must not look like nothing happened. */
export const getRefusalText = (reply: ApiReply) => reply.message || UNREADABLE
