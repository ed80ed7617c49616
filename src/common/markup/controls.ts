// What a person can do with an element: press it, type in it, choose from it.
import { h, toRaw, type VNode } from 'vue'
import { formatInputDate, isDateInput } from '../format/dates'
import type { Attributes } from './attributes'
import { warnOnce, type Runner } from './Runner'
import type { Scope } from './Scope'
import { holds, type MarkupElement } from './tree'
import { itemsOf, toText } from './values'

type Props = Record<string, unknown>

const OPTIONS = /^\s*(?:(.+?)\s+as\s+)?(.+?)\s+for\s+([\w$]+)\s+in\s+(.+?)(?:\s+track\s+by\s.+)?\s*$/s
const FIELDS = ['input', 'select', 'textarea']
const TAKES_KEYS = [...FIELDS, 'button', 'summary', 'option']
const KEEPS_ROLE = ['tr', 'td', 'th', 'li']
/** The router would take "#" or "#tab" for an unknown screen, and leave the one on view. */
const NO_SCREEN = /^$|^#(?!!?\/)/

const stay = (event: Event) => event.preventDefault()

/** A form never submits, and a link to no screen is not followed, also in markup that is not evaluated. */
export const stayingOf = (tag: string, { href }: Attributes): Props =>
  tag === 'form' ? { onSubmit: stay } : href !== undefined && NO_SCREEN.test(href) ? { onClick: stay } : {}

export function listenersOf(element: MarkupElement, attributes: Attributes, runner: Runner, scope: Scope): Props {
  const { tag, bindings } = element
  const { click, change, submit } = bindings
  // Markup gets a copy of the event: the real one leads to the window.
  const acting = (source: string) => (event: Event) =>
    runner.act(source, scope.seeing({ $event: { target: { id: (event.target as Element).id } } }), 'press')
  const [onPress, onChange, onSubmit] = [click, change, submit].map((source) => source && acting(source))
  const props = { onClick: onPress && onceInPlace(onPress), onChange, onSubmit }
  if (!click || takesKeys(element, attributes)) return props
  return { ...props, tabindex: 0, role: KEEPS_ROLE.includes(tag) ? undefined : 'button', onKeydown: clickByKey }
}

let pressed: EventTarget | null = null

/** The second half of a double click would press what has come under the pointer as the first one redrew the markup. */
const onceInPlace = (press: (event: Event) => void) => (event: MouseEvent) => {
  if (event.detail > 1 && event.currentTarget !== pressed) return
  pressed = event.currentTarget
  press(event)
}

function takesKeys(element: MarkupElement, attributes: Attributes): boolean {
  if (element.tag === 'label') return 'for' in attributes || holds(element, ({ tag }) => FIELDS.includes(tag))
  return TAKES_KEYS.includes(element.tag) || attributes.href !== undefined
}

function clickByKey(event: KeyboardEvent): void {
  if (event.target !== event.currentTarget || !['Enter', ' '].includes(event.key)) return
  event.preventDefault()
  ;(event.target as HTMLElement).click()
}

/** Ties an input to its `model`. It is assigned on "input", so that a `change` finds the new value. */
export function modelOf(
  { tag, bindings }: MarkupElement,
  { type, value }: Attributes,
  runner: Runner,
  scope: Scope,
): { props?: Props; options?: VNode[] } {
  const { model } = bindings
  if (!model || !FIELDS.includes(tag)) return {}
  const held = runner.read(model, scope)
  const taking = (take: (input: HTMLInputElement & HTMLSelectElement) => unknown) => ({
    onInput: ({ target }: Event) => runner.assign(model, take(target as never), scope),
  })

  if (tag === 'select' && bindings.options) {
    const choices = choicesOf(bindings.options, runner, scope)
    const chosen = choices.find((choice) => isSame(choice.value, held))
    const picked = ({ value }: HTMLSelectElement) => choices.find(({ mark }) => mark === value)?.value
    return {
      // An option that is written out, such as "Select…", has the empty value.
      props: { value: chosen?.mark ?? '', ...taking(picked) },
      options: choices.map(({ mark, label }) => h('option', { value: mark }, label)),
    }
  }
  if (type === 'checkbox') return { props: { checked: Boolean(held), ...taking(({ checked }) => checked) } }
  if (type === 'radio') {
    const own = bindings.value ? runner.read(bindings.value, scope) : value
    return { props: { checked: isSame(own, held), ...taking(() => own) } }
  }
  if (isDateInput(type)) {
    const text = toText(held)
    const show = ({ el }: VNode<HTMLInputElement>) => lacksPart(el!) || el!.value === text || (el!.value = text)
    const { onInput } = taking(({ value }) => value)
    const take = (event: Event) => lacksPart(event.target as HTMLInputElement) || onInput(event)
    return {
      props: { 'data-date': formatInputDate(type, text), onVnodeMounted: show, onVnodeUpdated: show, onInput: take },
    }
  }
  if (type !== 'number') return { props: { value: toText(held), ...taking(({ value }) => value) } }
  // What already means the held number stays as it is typed: "1.0" may be on its way to "1.05".
  const show = ({ el }: VNode<HTMLInputElement>) => isSame(numberIn(el!), held) || (el!.value = toText(held))
  return { props: { onVnodeMounted: show, onVnodeUpdated: show, ...taking(numberIn) } }
}

/** A date that is still being typed has no value yet. */
const lacksPart = ({ validity }: HTMLInputElement) => validity.badInput

const numberIn = ({ value }: HTMLInputElement) => (value ? Number(value) : undefined)

/** A number and its text count as the same, as the services send either. */
const isSame = (one: unknown, other: unknown) =>
  toRaw(one) === toRaw(other) || (toText(one) !== '' && toText(one) === toText(other))

function choicesOf(source: string, runner: Runner, scope: Scope) {
  const [, value, label, name, list] = OPTIONS.exec(source) ?? []
  if (!label || !name || !list) {
    warnOnce(source, 'Write "value as label for item in list".')
    return []
  }
  return itemsOf(runner.list(list, scope)).map((item, at) => {
    const own = scope.row({ [name]: item })
    return { mark: `#${at}`, value: value ? runner.read(value, own) : item, label: toText(runner.read(label, own)) }
  })
}
