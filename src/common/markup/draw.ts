// Turns the tree of a piece of markup into Vue nodes.
import { defineComponent, Fragment, h, mergeProps, shallowReactive, toRaw, watch, type VNodeChild } from 'vue'
import QrCode from '../ui/QrCode.vue'
import { attributesOf, isRefusedInput, qrCodeIn, type Attributes } from './attributes'
import { listenersOf, modelOf, stayingOf } from './controls'
import { Placed } from './Placed'
import { warnOnce, type Runner } from './Runner'
import type { Scope } from './Scope'
import { holds, type MarkupElement, type MarkupNode } from './tree'
import { entriesOf, toText, type Values } from './values'

export interface Drawing {
  runner: Runner
  /** Without one, nothing is evaluated. */
  scope?: Scope
  /** What the element with this id shows in place of its own content, such as a chart. */
  placed?: (id: string) => VNodeChild
}

type Bound = Drawing & { scope: Scope }

const REPEAT = /^\s*(?:([\w$]+)|\(\s*([\w$]+)\s*,\s*([\w$]+)\s*\))\s+in\s+(.+?)(?:\s+track\s+by\s.+)?\s*$/s

export function drawNodes(nodes: readonly MarkupNode[], drawing: Drawing): VNodeChild[] {
  const { runner, scope } = drawing
  return nodes.map((node) => {
    if (typeof node === 'string') return scope ? inLines(runner.fill(node, scope)) : node
    if (!scope) return drawElement(node, drawing)
    return (node.bindings.repeat ? drawRows : drawIfWanted)(node, { ...drawing, scope })
  })
}

/** A filter can break lines with U+2028. */
function inLines(text: string): VNodeChild {
  const [first, ...others] = text.split('\u2028')
  return others.length ? [first, ...others.flatMap((line) => [h('br'), line])] : text
}

function drawRows(element: MarkupElement, drawing: Bound): VNodeChild {
  const source = element.bindings.repeat!
  const [, single, keyName, itemName = single, list] = REPEAT.exec(source) ?? []
  if (!itemName || !list) return warnOnce(source, 'Write "item in list" or "(key, item) in record".')

  const entries = entriesOf(drawing.runner.list(list, drawing.scope))
  // A field that edits its own item, as `list[$index]` does, must not become a new row with each letter.
  const isEdited = holds(element, ({ bindings }) => bindings.model?.startsWith(`${list}[`))
  const rows = entries.map(([key, item], $index) => {
    const place = { $index, $first: $index === 0, $last: $index === entries.length - 1 }
    const names = { ...place, ...(keyName && { [keyName]: key }), [itemName]: item }
    const identity = isEdited && Object(item) !== item ? '' : identityOf(item)
    return drawing.runner.step() && h(Row, { key: `${key} ${identity}`, element, drawing, names })
  })
  return h(Fragment, { key: element.key }, rows)
}

const identities = new WeakMap<object, number>()
let known = 0

/** A row's key, by its item: another item in the same place makes a new row, whose `init` runs again. */
function identityOf(item: unknown): string {
  if (typeof item !== 'object' || !item) return toText(item)
  if (!identities.has(toRaw(item))) identities.set(toRaw(item), ++known)
  return `#${identities.get(toRaw(item))}`
}

const Row = defineComponent(
  (props: { element: MarkupElement; drawing: Bound; names: Values }) => {
    const names = shallowReactive({ ...props.names })
    watch(
      () => props.names,
      (given) => Object.assign(names, given),
    )
    const drawing = { ...props.drawing, scope: props.drawing.scope.row(names) }
    return () => drawIfWanted(props.element, drawing)
  },
  { props: ['element', 'drawing', 'names'] },
)

function drawIfWanted(element: MarkupElement, drawing: Bound): VNodeChild {
  const { bindings, key } = element
  if (bindings.if !== undefined && !drawing.runner.read(bindings.if, drawing.scope)) return null
  return bindings.init ? h(Initialised, { key, element, drawing }) : drawElement(element, drawing)
}

const Initialised = defineComponent(
  ({ element, drawing }: { element: MarkupElement; drawing: Bound }) => {
    drawing.runner.act(element.bindings.init!, drawing.scope, 'init')
    return () => drawElement(element, drawing)
  },
  { props: ['element', 'drawing'] },
)

function drawElement(element: MarkupElement, drawing: Drawing): VNodeChild {
  const { key, tag } = element
  const { runner, scope } = drawing
  if (!runner.step()) return null
  const attributes = attributesOf(element, runner, scope)
  if (isRefusedInput(tag, attributes, scope)) return null

  const qrCode = qrCodeIn(attributes.src)
  if (qrCode) {
    const { src: _service, alt: label, width = qrCode.width ?? '120', ...others } = attributes
    return h(QrCode, { key, text: qrCode.text, label, ...asAttributes({ ...others, width }) })
  }

  const { props = {}, options = [] } = scope ? modelOf(element, attributes, runner, scope) : {}
  const listeners = scope ? listenersOf(element, attributes, runner, scope) : {}
  const all = mergeProps({ key }, stayingOf(tag, attributes), asAttributes(attributes), listeners, props)
  return h(tag, all, [...contentOf(element, attributes, drawing), ...options])
}

/** With "^", Vue never takes a name for a property, a listener or a setting of its own. */
const asAttributes = (attributes: Attributes) =>
  Object.fromEntries(Object.entries(attributes).flatMap(([name, text]) => (text == null ? [] : [[`^${name}`, text]])))

function contentOf({ tag, bindings, children }: MarkupElement, { id }: Attributes, drawing: Drawing): VNodeChild[] {
  const { runner, scope, placed } = drawing
  // Its rules could carry values to another host.
  if (tag === 'style') return drawNodes(children, { runner })
  const replacement = id && placed?.(id)
  if (replacement) return [h(Placed, () => replacement)]
  if (scope && bindings.bind) return [inLines(toText(runner.read(bindings.bind, scope)))]
  return drawNodes(children, drawing)
}
