import { isTrustedAddress } from './knownHosts'
import { BINDING_ATTRIBUTE, parseSafeMarkup } from './purify'
import { logMarkupProblemOnce } from './ExpressionEvaluator'
import { sanitiseStyleSheet } from './styles'

const BINDINGS = [
  ...(['if', 'show', 'hide', 'class', 'bind', 'value', 'disabled', 'src', 'href', 'repeat', 'options'] as const),
  ...(['init', 'click', 'change', 'submit', 'model'] as const),
]

type Binding = (typeof BINDINGS)[number]

export interface MarkupElement {
  /**
   * Identifies the element for Vue. Without the key, Vue could reuse another element with the same tag, and the
   * expression in this element's `init` attribute would not run.
   */
  key: number
  tag: string
  attributes: Record<string, string>
  bindings: Partial<Record<Binding, string>>
  children: MarkupNode[]
}

export type MarkupNode = MarkupElement | string

let lastKey = 0

/**
 * Parses stored HTML and removes its unsafe parts. Style sheets may only load files from known hosts. In a document,
 * such as a bill, they may load files from any host.
 */
export function parseMarkup(markup: string, isDocument: boolean): MarkupNode[] {
  const page = parseSafeMarkup(markup) ?? new DocumentFragment()
  const isAllowedAddress = isDocument ? () => true : isTrustedAddress
  for (const sheet of page.querySelectorAll('style'))
    sheet.textContent = sanitiseStyleSheet(sheet.textContent, isAllowedAddress)
  return parseChildren(page)
}

export const containsElement = (node: MarkupNode, test: (element: MarkupElement) => unknown): boolean =>
  typeof node !== 'string' && (Boolean(test(node)) || node.children.some((child) => containsElement(child, test)))

function parseChildren(parent: Node): MarkupNode[] {
  return [...parent.childNodes].flatMap<MarkupNode>((node) =>
    node instanceof Element ? parseElement(node) : node instanceof Text ? node.data : [],
  )
}

function parseElement(source: Element): MarkupElement {
  const children = parseChildren(source)
  const element: MarkupElement = { key: ++lastKey, tag: source.localName, attributes: {}, bindings: {}, children }
  for (const { name, value } of source.attributes) {
    const binding = BINDING_ATTRIBUTE.exec(name)?.[1] as Binding | undefined
    if (!binding) element.attributes[name] = value
    else if (BINDINGS.includes(binding)) element.bindings[binding] = value
    else logMarkupProblemOnce(name, 'There is no such attribute.')
  }
  return element
}
