// An element's attributes with their values filled in. They are tested only then, since a value can bring anything.
import { hasPlaceholder, warnOnce, type Runner } from './Runner'
import type { Scope } from './Scope'
import { allowedStyle, ELSEWHERE } from './styles'
import type { MarkupElement } from './tree'
import { entriesOf, isRecord, toText } from './values'

export type Attributes = Record<string, string | undefined>

const IS_QR = /[?&]cht=qr(&|$)/

/** Without a scope they stay as they are written. */
export function attributesOf(element: MarkupElement, runner: Runner, scope?: Scope): Attributes {
  const attributes = scope ? bound(element, runner, scope) : { ...element.attributes }
  const { href, src, id, name } = attributes
  const isOutside = href !== undefined && !href.startsWith('#')
  return {
    ...attributes,
    href: allowed(href, /^(https?|mailto|sms|tel):/),
    src: element.tag === 'img' ? picture(src) : undefined,
    target: isOutside ? '_blank' : undefined,
    rel: isOutside ? 'noopener noreferrer nofollow' : undefined,
    // An input named like a member of its form, such as "appendChild", would hide that member from Vue.
    id: id && id in HTMLFormElement.prototype ? undefined : id,
    name: name && name in HTMLFormElement.prototype ? undefined : name,
  }
}

function bound({ tag, attributes, bindings }: MarkupElement, runner: Runner, scope: Scope): Attributes {
  const read = (source?: string) => (source === undefined ? undefined : runner.read(source, scope))
  // Values in a QR image's address are encoded, since a code's text often has a query of its own.
  const fill = (text: string) => runner.fill(text, scope, IS_QR.test(text) ? encodeURIComponent : undefined)
  const written = { ...attributes, src: bindings.src ?? attributes.src, href: bindings.href ?? attributes.href }
  const filled: Attributes = Object.fromEntries(
    Object.entries(written).map(([name, text]) => [name, text && loadable(name, text, fill(text), scope)]),
  )

  if (bindings.class) filled.class = `${filled.class ?? ''} ${classesOf(read(bindings.class))}`.trim()
  if (bindings.value) filled.value = toText(read(bindings.value))
  if (bindings.disabled) filled.disabled = read(bindings.disabled) ? '' : undefined
  const isHidden = (bindings.show !== undefined && !read(bindings.show)) || read(bindings.hide)
  if (isHidden) filled.style = `${filled.style ?? ''};display:none!important`
  if (tag === 'input' && !scope.isDocument && !NO_TEXT.test(filled.type ?? '')) filled.type = 'search'
  return filled
}

/** The types of an input into which nobody types freely, or that are refused. */
const NO_TEXT =
  /^(password|file|image|hidden|button|submit|reset|checkbox|radio|number|range|color|date|datetime-local|month|week|time)$/i

/** What the browser loads by itself would carry values to any host, if only by being asked for. */
function loadable(name: string, written: string, filled: string, scope: Scope): string | undefined {
  const mayLoad = (address: string) => scope.mayLoad(address, written)
  if (name === 'style') return allowedStyle(filled, mayLoad, written)
  if (name !== 'src' || !filled.trim() || IS_QR.test(filled) || mayLoad(filled)) return filled
  return void warnOnce(written, ELSEWHERE)
}

function classesOf(value: unknown): string {
  if (Array.isArray(value)) return value.map(classesOf).join(' ')
  if (!isRecord(value)) return toText(value || '')
  return entriesOf(value)
    .flatMap(([name, isOn]) => (isOn ? name : []))
    .join(' ')
}

/** Judged as the browser will read it, which overlooks blanks and line breaks in a scheme. */
function allowed(address: string | undefined, schemes: RegExp): string | undefined {
  try {
    return address !== undefined && schemes.test(new URL(address, 'https://host/').href) ? address : undefined
  } catch {
    return undefined
  }
}

/** An address that is empty or still holds a placeholder leads nowhere, and is not asked for. */
function picture(address?: string): string | undefined {
  if (!address?.trim() || (hasPlaceholder(address) && !IS_QR.test(address))) return undefined
  return allowed(address, /^(https?:|data:image\/)/)
}

/** What an image asks of a QR service. We draw it ourselves, so that a bill's text goes to no other host. */
export function qrCodeIn(address = ''): { text: string; width?: string } | undefined {
  if (!IS_QR.test(address)) return undefined
  const query = new URLSearchParams(address.slice(address.indexOf('?')))
  return { text: query.get('chl') ?? '', width: /^\d+/.exec(query.get('chs') ?? '')?.[0] }
}

/** Markup must not pass for a sign-in, nor ask for files. On a dashboard, free text is only for searching. */
export const isRefusedInput = (tag: string, { type = '' }: Attributes, scope?: Scope) =>
  tag === 'input' ? /^(password|file|image)$/i.test(type) : tag === 'textarea' && scope?.isDocument === false
