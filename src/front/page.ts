// Elements, views and requests of a page without a framework.
import type { ApiReply } from '@/common/http/reply'
import { request, RequestFailed } from '@/common/http/request'
import { settings } from '@/common/settings'

export const UNREADABLE = 'The service gave an answer that we could not use. Please try again later.'
const UNREACHABLE = "The service can't be reached. Check your connection and try again."

export const element = <T extends HTMLElement = HTMLInputElement>(id: string) => document.getElementById(id) as T

export const typed = (id: string) => element(id).value.trim()

export const show = (...ids: string[]) => ids.forEach((id) => (element(id).hidden = false))

export const hide = (...ids: string[]) => ids.forEach((id) => (element(id).hidden = true))

/** Fills a message area, always as text, and shows it unless there is nothing to say. */
export function say(id: string, text: string | undefined | false): void {
  element(id).textContent = text || ''
  element(id).hidden = !text
}

/** The sign-in flows keep to their box: a public page has other forms beside it. */
const inBox = (selector: string) => element('sign-in').querySelectorAll<HTMLElement>(selector)

export const clearMessages = () => inBox('p.notice, .problem').forEach(({ id }) => say(id, ''))

export function create<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Partial<HTMLElementTagNameMap[Tag]>,
) {
  return Object.assign(document.createElement(tag), properties)
}

export function showView(id: string): void {
  clearMessages()
  inBox('#resend-otp').forEach(({ id }) => hide(id))
  inBox('.view').forEach((view) => (view.hidden = view.id !== id))
  element(id).querySelector<HTMLElement>('input, button')?.focus()
}

/** The step that waits for the service. */
let underWay: object | undefined

function setUnderWay(step?: object): void {
  underWay = step
  document.body.setAttribute('aria-busy', String(Boolean(step)))
}

/** Runs a step, unless another is still waiting for the service: a double press sends once. */
export async function act(step: () => unknown): Promise<void> {
  if (underWay) return
  // Not the step itself, which may be begun again after it was left.
  const turn = {}
  setUnderWay(turn)
  try {
    await step()
  } catch (error) {
    if (underWay !== turn) return
    console.error(error)
    say('login_error', troubleOf(error))
  } finally {
    if (underWay === turn) setUnderWay()
  }
}

export const troubleOf = (error: unknown) =>
  error instanceof RequestFailed && error.reason === 'unreachable' ? UNREACHABLE : UNREADABLE

/**
 * Links switch views, also while a step gets no answer, which then no longer counts. A field's hint goes when the person
 * turns to the field.
 */
export function bindViews(): void {
  inBox('[data-show]').forEach((link) =>
    link.addEventListener('click', () => {
      setUnderWay()
      showView(link.dataset.show!)
    }),
  )
  inBox('[aria-describedby]').forEach((field) => {
    field.onfocus = field.oninput = () => hide(field.getAttribute('aria-describedby')!)
  })
}

/** Gives a form its submit step, or a button its click step. */
export function bind(id: string, step: () => unknown): void {
  element(id).addEventListener(element(id).tagName === 'FORM' ? 'submit' : 'click', (event) => {
    event.preventDefault()
    void act(step)
  })
}

export async function whileShowing<T>(id: string, work: Promise<T>): Promise<T> {
  show(id)
  return work.finally(() => hide(id))
}

/** Asks the main API: with fields a form-encoded POST, where a list goes as "name[]"; without, a GET. */
export async function call<T = unknown, Top = object>(path: string, fields?: object): Promise<ApiReply<T> & Top> {
  const body = fields && new URLSearchParams(Object.entries(fields).flatMap(([name, value]) => encode(name, value)))
  const step = underWay
  const asked = request<ApiReply<T> & Top>(body ? 'POST' : 'GET', settings.SERVER_URL + path, { body })
  const reply = await asked.catch((error: Partial<RequestFailed>) => {
    // A refusal may come with an error status; its message is still the best thing to show.
    const refusal = error.body as (ApiReply<T> & Top) | undefined
    if (refusal?.status === 'error') return refusal
    throw error
  })
  if (step && step !== underWay) throw new Error('left')
  return reply
}

function encode(name: string, value: unknown): string[][] {
  // The fields of a record in a list are kept together by its number.
  if (Array.isArray(value)) return value.flatMap((one, n) => encode(`${name}[${Object(one) === one ? n : ''}]`, one))
  if (!value || typeof value !== 'object') return [[name, String(value ?? '')]]
  return Object.entries(value).flatMap(([key, one]) => encode(`${name}[${key}]`, one))
}

/** Why the service refused; a refusal without words must not look like nothing happened. */
export const reasonOf = (reply: ApiReply) => reply.message || UNREADABLE
