// Creates the event listeners and form fields of the HTML that the service stores.
import { h, toRaw, type VNode } from 'vue'
import { formatInputDate, isDateInput } from '../format/dates'
import type { Attributes } from './attributes'
import { logMarkupProblemOnce, type ExpressionEvaluator } from './ExpressionEvaluator'
import type { Scope } from './Scope'
import { containsElement, type MarkupElement } from './parseMarkup'
import { getSafeItems, toText } from './values'

type Props = Record<string, unknown>

const OPTIONS_SYNTAX = /^\s*(?:(.+?)\s+as\s+)?(.+?)\s+for\s+([\w$]+)\s+in\s+(.+?)(?:\s+track\s+by\s.+)?\s*$/s
const FIELD_TAGS = ['input', 'select', 'textarea']
const KEYBOARD_TAGS = [...FIELD_TAGS, 'button', 'summary', 'option']
const TAGS_WITH_OWN_ROLE = ['tr', 'td', 'th', 'li']
/** Links such as "#" or "#tab". The router would treat them as an unknown screen and leave the current one. */
const LINK_WITHOUT_SCREEN = /^$|^#(?!!?\/)/

const preventDefault = (event: Event) => event.preventDefault()

/**
 * Prevents the browser from submitting forms and from following links that lead to no screen. All HTML needs this, even
 * if its expressions are not evaluated.
 */
export const createPreventDefaultListeners = (tag: string, { href }: Attributes): Props =>
  tag === 'form'
    ? { onSubmit: preventDefault }
    : href !== undefined && LINK_WITHOUT_SCREEN.test(href)
      ? { onClick: preventDefault }
      : {}

export function createListeners(
  element: MarkupElement,
  attributes: Attributes,
  evaluator: ExpressionEvaluator,
  scope: Scope,
): Props {
  const { tag, bindings } = element
  const { click, change, submit } = bindings
  // Stored HTML gets only the id of the event's target, because the real event gives access to the window.
  const createListener = (source: string) => (event: Event) =>
    evaluator.runAction(
      source,
      scope.withReadOnlyVariables({ $event: { target: { id: (event.target as Element).id } } }),
      'press',
    )
  const [onClick, onChange, onSubmit] = [click, change, submit].map((source) => source && createListener(source))
  const props = { onClick: onClick && ignoreSecondClickElsewhere(onClick), onChange, onSubmit }
  if (!click || isKeyboardOperable(element, attributes)) return props
  return {
    ...props,
    tabindex: 0,
    role: TAGS_WITH_OWN_ROLE.includes(tag) ? undefined : 'button',
    onKeydown: clickOnEnterOrSpace,
  }
}

let lastClickedElement: EventTarget | null = null

/**
 * Ignores the second click of a double click if it hits another element. The first click can change the HTML, so that a
 * different button is now below the pointer.
 */
const ignoreSecondClickElsewhere = (onClick: (event: Event) => void) => (event: MouseEvent) => {
  if (event.detail > 1 && event.currentTarget !== lastClickedElement) return
  lastClickedElement = event.currentTarget
  onClick(event)
}

function isKeyboardOperable(element: MarkupElement, attributes: Attributes): boolean {
  if (element.tag === 'label')
    return 'for' in attributes || containsElement(element, ({ tag }) => FIELD_TAGS.includes(tag))
  return KEYBOARD_TAGS.includes(element.tag) || attributes.href !== undefined
}

function clickOnEnterOrSpace(event: KeyboardEvent): void {
  if (event.target !== event.currentTarget || !['Enter', ' '].includes(event.key)) return
  event.preventDefault()
  ;(event.target as HTMLElement).click()
}

/**
 * Connects a form field with the variable in its `model` attribute. The variable is set on "input", before the
 * expression in the `change` attribute runs.
 */
export function createFieldBinding(
  { tag, bindings }: MarkupElement,
  { type, value }: Attributes,
  evaluator: ExpressionEvaluator,
  scope: Scope,
): { props?: Props; options?: VNode[] } {
  const { model } = bindings
  if (!model || !FIELD_TAGS.includes(tag)) return {}
  const modelValue = evaluator.evaluateSafely(model, scope)
  const createInputListener = (getInputValue: (input: HTMLInputElement & HTMLSelectElement) => unknown) => ({
    onInput: ({ target }: Event) => evaluator.assignValue(model, getInputValue(target as never), scope),
  })

  if (tag === 'select' && bindings.options) {
    const choices = evaluateSelectOptions(bindings.options, evaluator, scope)
    const chosenOption = choices.find((choice) => isSameValue(choice.value, modelValue))
    const getChosenValue = ({ value }: HTMLSelectElement) => choices.find(({ optionKey }) => optionKey === value)?.value
    return {
      // If nothing is chosen, this selects the option with an empty value, such as "Select…", if the HTML has one.
      props: { value: chosenOption?.optionKey ?? '', ...createInputListener(getChosenValue) },
      options: choices.map(({ optionKey, label }) => h('option', { value: optionKey }, label)),
    }
  }
  if (type === 'checkbox')
    return { props: { checked: Boolean(modelValue), ...createInputListener(({ checked }) => checked) } }
  if (type === 'radio') {
    const radioValue = bindings.value ? evaluator.evaluateSafely(bindings.value, scope) : value
    return { props: { checked: isSameValue(radioValue, modelValue), ...createInputListener(() => radioValue) } }
  }
  if (isDateInput(type)) {
    const text = toText(modelValue)
    const updateInput = ({ el }: VNode<HTMLInputElement>) =>
      isIncompleteDate(el!) || el!.value === text || (el!.value = text)
    const { onInput } = createInputListener(({ value }) => value)
    const onDateInput = (event: Event) => isIncompleteDate(event.target as HTMLInputElement) || onInput(event)
    return {
      props: {
        'data-date': formatInputDate(type, text),
        onVnodeMounted: updateInput,
        onVnodeUpdated: updateInput,
        onInput: onDateInput,
      },
    }
  }
  if (type !== 'number') return { props: { value: toText(modelValue), ...createInputListener(({ value }) => value) } }
  // If the text already means the same number, it stays as the person typed it, because "1.0" can be the beginning of
  // "1.05".
  const updateInput = ({ el }: VNode<HTMLInputElement>) =>
    isSameValue(getNumber(el!), modelValue) || (el!.value = toText(modelValue))
  return { props: { onVnodeMounted: updateInput, onVnodeUpdated: updateInput, ...createInputListener(getNumber) } }
}

/** While the person is typing a date, its field has no value, and `badInput` is true. */
const isIncompleteDate = ({ validity }: HTMLInputElement) => validity.badInput

const getNumber = ({ value }: HTMLInputElement) => (value ? Number(value) : undefined)

/** A number equals the same number as text, because the services send both. */
const isSameValue = (first: unknown, second: unknown) =>
  toRaw(first) === toRaw(second) || (toText(first) !== '' && toText(first) === toText(second))

function evaluateSelectOptions(source: string, evaluator: ExpressionEvaluator, scope: Scope) {
  const [, value, label, name, list] = OPTIONS_SYNTAX.exec(source) ?? []
  if (!label || !name || !list) {
    logMarkupProblemOnce(source, 'Write "value as label for item in list".')
    return []
  }
  return getSafeItems(evaluator.getCachedList(list, scope)).map((item, index) => {
    const itemScope = scope.createRowScope({ [name]: item })
    return {
      optionKey: `#${index}`,
      value: value ? evaluator.evaluateSafely(value, itemScope) : item,
      label: toText(evaluator.evaluateSafely(label, itemScope)),
    }
  })
}
