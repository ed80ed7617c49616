// Replaces the placeholders in an element's attributes. Forbidden addresses are removed only after that, because the
// inserted values can contain them.
import { hasPlaceholder, logMarkupProblemOnce, type ExpressionEvaluator } from './ExpressionEvaluator'
import type { Scope } from './Scope'
import { sanitiseStyle, removeTextMask, UNKNOWN_HOST_WARNING } from './styles'
import type { MarkupElement } from './parseMarkup'
import { getSafeEntries, isRecord, toText } from './values'

export type Attributes = Record<string, string | undefined>

const QR_CODE_ADDRESS = /[?&]cht=qr(&|$)/

export function getSafeAttributes(element: MarkupElement, evaluator: ExpressionEvaluator, scope?: Scope): Attributes {
  const attributes = scope ? evaluateAttributes(element, evaluator, scope) : { ...element.attributes }
  const { href, src, id, name, style } = attributes
  const leadsToOtherPage = href !== undefined && !href.startsWith('#')
  return {
    ...attributes,
    href: getAddressIfAllowed(href, /^(https?|mailto|sms|tel):/),
    src: element.tag === 'img' ? getImageAddressIfAllowed(src) : undefined,
    style: style && /^(input|textarea)$/.test(element.tag) ? removeTextMask(style) : style,
    target: leadsToOtherPage ? '_blank' : undefined,
    rel: leadsToOtherPage ? 'noopener noreferrer nofollow' : undefined,
    // An input named like a member of its form, such as "appendChild", would hide that member from Vue.
    id: id && id in HTMLFormElement.prototype ? undefined : id,
    name: name && name in HTMLFormElement.prototype ? undefined : name,
  }
}

function evaluateAttributes(
  { tag, attributes, bindings }: MarkupElement,
  evaluator: ExpressionEvaluator,
  scope: Scope,
): Attributes {
  const evaluate = (source?: string) => (source === undefined ? undefined : evaluator.evaluateSafely(source, scope))
  // Values in the address of a QR image are encoded, because the text of a QR code is often an address with its own
  // query.
  const fillPlaceholders = (text: string) =>
    evaluator.fillPlaceholders(text, scope, QR_CODE_ADDRESS.test(text) ? encodeURIComponent : undefined)
  const templates = { ...attributes, src: bindings.src ?? attributes.src, href: bindings.href ?? attributes.href }
  const filledAttributes: Attributes = Object.fromEntries(
    Object.entries(templates).map(([name, text]) => [
      name,
      text && removeForbiddenAddresses(name, text, fillPlaceholders(text), scope),
    ]),
  )

  if (bindings.class)
    filledAttributes.class = `${filledAttributes.class ?? ''} ${toClassNames(evaluate(bindings.class))}`.trim()
  if (bindings.value) filledAttributes.value = toText(evaluate(bindings.value))
  if (bindings.disabled) filledAttributes.disabled = evaluate(bindings.disabled) ? '' : undefined
  const isHidden = (bindings.show !== undefined && !evaluate(bindings.show)) || evaluate(bindings.hide)
  if (isHidden) filledAttributes.style = `${filledAttributes.style ?? ''};display:none!important`
  if (tag === 'input' && !scope.isDocument && !TYPES_WITHOUT_FREE_TEXT.test(filledAttributes.type ?? ''))
    filledAttributes.type = 'search'
  return filledAttributes
}

/** The types of inputs that are not for free text. Some of them are forbidden (see `isForbiddenInput`). */
const TYPES_WITHOUT_FREE_TEXT =
  /^(password|file|image|hidden|button|submit|reset|checkbox|radio|number|range|color|date|datetime-local|month|week|time)$/i

/**
 * Removes forbidden addresses from `filledValue`, an attribute's value after its placeholders were replaced. The browser
 * loads pictures and styles by itself, and the address of such a request could send data to another host.
 */
function removeForbiddenAddresses(
  name: string,
  template: string,
  filledValue: string,
  scope: Scope,
): string | undefined {
  const isAllowedAddress = (address: string) => scope.isAllowedAddress(address, template)
  if (name === 'style') return sanitiseStyle(filledValue, isAllowedAddress, template)
  if (name !== 'src' || !filledValue.trim() || QR_CODE_ADDRESS.test(filledValue) || isAllowedAddress(filledValue))
    return filledValue
  return void logMarkupProblemOnce(template, UNKNOWN_HOST_WARNING)
}

function toClassNames(value: unknown): string {
  if (Array.isArray(value)) return value.map(toClassNames).join(' ')
  if (!isRecord(value)) return toText(value || '')
  return getSafeEntries(value)
    .flatMap(([name, isActive]) => (isActive ? name : []))
    .join(' ')
}

/**
 * Checks the scheme of the parsed address. In the original text, blanks and line breaks could hide a forbidden scheme,
 * because the browser ignores them.
 */
function getAddressIfAllowed(address: string | undefined, schemes: RegExp): string | undefined {
  try {
    return address !== undefined && schemes.test(new URL(address, 'https://host/').href) ? address : undefined
  } catch {
    return undefined
  }
}

/** Returns undefined for an empty address or one that still contains a placeholder, so that it isn't requested. */
function getImageAddressIfAllowed(address?: string): string | undefined {
  if (!address?.trim() || (hasPlaceholder(address) && !QR_CODE_ADDRESS.test(address))) return undefined
  return getAddressIfAllowed(address, /^(https?:|data:image\/)/)
}

/** Parses the address of a QR service. The page draws the QR code itself, so that the service doesn't get the text. */
export function parseQrCodeAddress(address = ''): { text: string; width?: string } | undefined {
  if (!QR_CODE_ADDRESS.test(address)) return undefined
  const query = new URLSearchParams(address.slice(address.indexOf('?')))
  return { text: query.get('chl') ?? '', width: /^\d+/.exec(query.get('chs') ?? '')?.[0] }
}

/**
 * Stored HTML must not ask for a password or a file. On a dashboard, only search fields may contain free text, so a
 * `textarea` is forbidden there.
 */
export const isForbiddenInput = (tag: string, { type = '' }: Attributes, scope?: Scope) =>
  tag === 'input' ? /^(password|file|image)$/i.test(type) : tag === 'textarea' && scope?.isDocument === false
