// Turns the tree of a piece of stored HTML into Vue nodes.
import { defineComponent, Fragment, h, mergeProps, shallowReactive, toRaw, watch, type VNodeChild } from 'vue'
import QrCode from '../ui/QrCode.vue'
import { getSafeAttributes, isForbiddenInput, parseQrCodeAddress, type Attributes } from './attributes'
import { createListeners, createFieldBinding, createPreventDefaultListeners } from './controls'
import { LightDomContent } from './LightDomContent'
import { logMarkupProblemOnce, type ExpressionEvaluator } from './ExpressionEvaluator'
import type { Scope } from './Scope'
import { containsElement, type MarkupElement, type MarkupNode } from './parseMarkup'
import { getSafeEntries, toText, type Values } from './values'

export interface DrawContext {
  evaluator: ExpressionEvaluator
  /** Without a scope, expressions are not evaluated. */
  scope?: Scope
  /** Returns what the app shows in the element with this id, such as a chart, in place of the element's content. */
  getReplacement?: (id: string) => VNodeChild
}

type ScopedDrawContext = DrawContext & { scope: Scope }

const REPEAT_SYNTAX = /^\s*(?:([\w$]+)|\(\s*([\w$]+)\s*,\s*([\w$]+)\s*\))\s+in\s+(.+?)(?:\s+track\s+by\s.+)?\s*$/s

export function drawNodes(nodes: readonly MarkupNode[], context: DrawContext): VNodeChild[] {
  const { evaluator, scope } = context
  return nodes.map((node) => {
    if (typeof node === 'string') return scope ? drawLineBreaks(evaluator.fillPlaceholders(node, scope)) : node
    if (!scope) return drawElement(node, context)
    return (node.bindings.repeat ? drawRepeatedElement : drawIfConditionHolds)(node, { ...context, scope })
  })
}

/** Filters in expressions, such as `breakAtComma`, return the character U+2028 for a line break. */
function drawLineBreaks(text: string): VNodeChild {
  const [first, ...others] = text.split('\u2028')
  return others.length ? [first, ...others.flatMap((line) => [h('br'), line])] : text
}

function drawRepeatedElement(element: MarkupElement, context: ScopedDrawContext): VNodeChild {
  const source = element.bindings.repeat!
  const [, singleName, keyName, itemName = singleName, list] = REPEAT_SYNTAX.exec(source) ?? []
  if (!itemName || !list) return logMarkupProblemOnce(source, 'Write "item in list" or "(key, item) in record".')

  const entries = getSafeEntries(context.evaluator.getCachedList(list, context.scope))
  // If a field of the row edits the item itself, as in `list[$index]`, the row's key must not contain the item's text.
  // Otherwise, each typed letter would create a new row.
  const isEdited = containsElement(element, ({ bindings }) => bindings.model?.startsWith(`${list}[`))
  const rows = entries.map(([key, item], $index) => {
    const rowVariables = { $index, $first: $index === 0, $last: $index === entries.length - 1 }
    const allVariables = { ...rowVariables, ...(keyName && { [keyName]: key }), [itemName]: item }
    const itemKey = isEdited && Object(item) !== item ? '' : getItemKey(item)
    return (
      context.evaluator.countStepAndCheckLimits() &&
      h(RepeatedElement, { key: `${key} ${itemKey}`, element, context, variables: allVariables })
    )
  })
  return h(Fragment, { key: element.key }, rows)
}

const itemNumbers = new WeakMap<object, number>()
let lastItemNumber = 0

/**
 * Identifies an item. If another item takes its place, Vue creates a new row, and the expression in the row's `init`
 * attribute runs again.
 */
function getItemKey(item: unknown): string {
  if (typeof item !== 'object' || !item) return toText(item)
  if (!itemNumbers.has(toRaw(item))) itemNumbers.set(toRaw(item), ++lastItemNumber)
  return `#${itemNumbers.get(toRaw(item))}`
}

const RepeatedElement = defineComponent(
  (props: { element: MarkupElement; context: ScopedDrawContext; variables: Values }) => {
    const variables = shallowReactive({ ...props.variables })
    watch(
      () => props.variables,
      (newVariables) => Object.assign(variables, newVariables),
    )
    const context = { ...props.context, scope: props.context.scope.createRowScope(variables) }
    return () => drawIfConditionHolds(props.element, context)
  },
  { props: ['element', 'context', 'variables'] },
)

function drawIfConditionHolds(element: MarkupElement, context: ScopedDrawContext): VNodeChild {
  const { bindings, key } = element
  if (bindings.if !== undefined && !context.evaluator.evaluateSafely(bindings.if, context.scope)) return null
  return bindings.init ? h(ElementWithInit, { key, element, context }) : drawElement(element, context)
}

const ElementWithInit = defineComponent(
  ({ element, context }: { element: MarkupElement; context: ScopedDrawContext }) => {
    context.evaluator.runAction(element.bindings.init!, context.scope, 'init')
    return () => drawElement(element, context)
  },
  { props: ['element', 'context'] },
)

function drawElement(element: MarkupElement, context: DrawContext): VNodeChild {
  const { key, tag } = element
  const { evaluator, scope } = context
  if (!evaluator.countStepAndCheckLimits()) return null
  const attributes = getSafeAttributes(element, evaluator, scope)
  if (isForbiddenInput(tag, attributes, scope)) return null

  const qrCode = parseQrCodeAddress(attributes.src)
  if (qrCode) {
    const { src: _service, alt: label, width = qrCode.width ?? '120', ...others } = attributes
    return h(QrCode, { key, text: qrCode.text, label, ...toVueAttributes({ ...others, width }) })
  }

  const { props = {}, options = [] } = scope ? createFieldBinding(element, attributes, evaluator, scope) : {}
  const listeners = scope ? createListeners(element, attributes, evaluator, scope) : {}
  const allProps = mergeProps(
    { key },
    createPreventDefaultListeners(tag, attributes),
    toVueAttributes(attributes),
    listeners,
    props,
  )
  return h(tag, allProps, [...drawContent(element, attributes, context), ...options])
}

/** With the prefix "^", Vue sets an attribute. Otherwise, it treats some names as properties or listeners. */
const toVueAttributes = (attributes: Attributes) =>
  Object.fromEntries(Object.entries(attributes).flatMap(([name, text]) => (text == null ? [] : [[`^${name}`, text]])))

function drawContent(
  { tag, bindings, children }: MarkupElement,
  { id }: Attributes,
  context: DrawContext,
): VNodeChild[] {
  const { evaluator, scope, getReplacement } = context
  // Placeholders in style sheets are not filled, because a style rule could send the values to another host.
  if (tag === 'style') return drawNodes(children, { evaluator })
  const replacement = id && getReplacement?.(id)
  if (replacement) return [h(LightDomContent, () => replacement)]
  if (scope && bindings.bind) return [drawLineBreaks(toText(evaluator.evaluateSafely(bindings.bind, scope)))]
  return drawNodes(children, context)
}
