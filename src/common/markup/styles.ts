// Styles without what they may not load: what a page shows could decide on it, and so be told to another host.
import { webAddress } from '../http/address'
import { isOnKnownHost } from './knownHosts'
import { warnOnce } from './Runner'

export const ELSEWHERE = 'It may only load from a known host.'

type Test = (address: string) => boolean

/** Each word and text is judged as if it were an address: "solid" would lie on this page's host, and "Due: " nowhere. */
function loadsOnly(value: string, mayLoad: Test): boolean {
  // An escape or a comment could hide an address. A line break in a text is harmless.
  if (/\\(?!a )|\/\*/.test(value)) return false
  const words = value.match(/"[^"]*"|'[^']*'|[^\s"'()]+/g) ?? []
  return words.map((word) => word.replace(/^["']|["']$/g, '')).every((word) => !webAddress(word) || mayLoad(word))
}

const DECLARATION = /(?:"(?:\\.|[^"\\])*"|'(?:\\.|[^'\\])*'|[^;"'])+/g

/**
 * What is left without the declarations that load what they may not; undefined where all may stay. The browser has read
 * the style, and so written each address in one way.
 */
function restOf({ cssText }: CSSStyleDeclaration, mayLoad: Test, source: string): string | undefined {
  const declarations = cssText.match(DECLARATION) ?? []
  const allowed = declarations.filter((one) => loadsOnly(one.slice(one.indexOf(':') + 1), mayLoad))
  if (allowed.length === declarations.length) return undefined
  warnOnce(source, ELSEWHERE)
  return allowed.join(';')
}

// A page that is not on view reads styles as any other does, and loads nothing.
const aside = document.implementation.createHTMLDocument()

/** A style attribute, whose values have been filled in. `written` is without them. */
export function allowedStyle(text: string, mayLoad: Test, written: string): string {
  // Only a function, a text or an escape can name an address.
  if (!/[("'\\]/.test(text)) return text
  const { style } = aside.body
  style.cssText = text
  return restOf(style, mayLoad, written) ?? text
}

type Rules = Pick<CSSGroupingRule, 'cssRules' | 'deleteRule'>

function confineRules(within: Rules): void {
  for (let at = within.cssRules.length; at--;) {
    const rule = within.cssRules[at] as CSSRule & { style?: CSSStyleDeclaration } & Partial<Rules>
    const rest = rule.style && restOf(rule.style, isOnKnownHost, rule.cssText)
    if (rest !== undefined) rule.style!.cssText = rest
    if (rule.cssRules) confineRules(rule as Rules)
    // An import, or a property that is registered with a picture.
    if (!rule.style && !rule.cssRules) within.deleteRule(at)
  }
}

/** One that loads nothing else stays as it is written: a browser's own words for it lack a border that has a variable. */
export function sheetFromKnownHosts(text: string): string {
  const element = aside.head.appendChild(Object.assign(aside.createElement('style'), { textContent: text }))
  const sheet = element.sheet!
  const rules = () => [...sheet.cssRules].map(({ cssText }) => cssText).join('\n')
  const whole = rules()
  confineRules(sheet)
  const rest = rules()
  element.remove()
  return rest === whole ? text : rest
}
