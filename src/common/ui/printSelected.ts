import { LANG } from '../language/texts'
import { openBlankWindow } from './windows'

const PAPER = `body { background: none } .no-print { display: none } thead { display: table-header-group }
  tr { break-inside: avoid } .printed { width: 100%; border-collapse: collapse; font-size: 10pt }
  .printed :is(th, td) { padding: 3pt 5pt; border: 1px solid #999; text-align: start } .printed th { white-space: normal }
  .printed :is(td, th).amount { text-align: end } .printed .unbroken { white-space: nowrap } .printed .totals { font-weight: 600 }
  header + .printed { margin-top: 8pt } body:has(.landscape) { page: landscape } @page landscape { size: landscape }
  .document { max-width: none; padding: 0; border: 0 }`

/**
 * Prints the content of one element, or of the element with this id, in a window of its own and with the app's
 * styles. The element may be hidden on the screen. What has the class `no-print` is left out.
 */
export async function printSelected(elem: Element | string, title = LANG.QR_PRINT, opened?: Window): Promise<void> {
  const source = typeof elem === 'string' ? document.getElementById(elem) : elem
  const paper = source && (opened ?? openBlankWindow('PRINT'))
  if (!paper) return

  const { head, body } = paper.document
  const styles = [...document.querySelectorAll('link[rel=stylesheet], link[rel=icon], style')].map(copyOfStyle)
  head.replaceChildren(...styles, Object.assign(document.createElement('style'), { textContent: PAPER }))
  body.replaceChildren(...copyWithDrawings(source).childNodes)
  paper.document.title = title
  paper.focus()

  const sheets = [...head.querySelectorAll('link[rel=stylesheet]')].map(arrival)
  await Promise.allSettled([...sheets, ...imagesIn(body).map((image) => image.decode())])
  paper.print()
}

/** The new window has no address that a relative one could start from. */
function copyOfStyle(style: Element): Node {
  const copy = style.cloneNode(true)
  return style instanceof HTMLLinkElement ? Object.assign(copy, { href: style.href }) : copy
}

/** A copied canvas is blank, so each one becomes a picture. */
function copyWithDrawings(source: Element): Element {
  const copy = source.cloneNode(true) as Element
  const copies = copy.querySelectorAll('*')
  source.querySelectorAll('*').forEach(({ shadowRoot }, at) => {
    // Chromium before 124 leaves out what stands in a shadow root, and would print an empty sheet.
    if (!shadowRoot || copies[at]!.shadowRoot) return
    copies[at]!.attachShadow({ mode: 'open' }).append(...[...shadowRoot.childNodes].map((node) => node.cloneNode(true)))
  })
  const drawings = source.querySelectorAll('canvas')
  copy.querySelectorAll('canvas').forEach((blank, at) => {
    blank.replaceWith(Object.assign(new Image(), { src: drawings[at]!.toDataURL() }))
  })
  // A lazy image never loads here, and the print would wait for it for ever.
  imagesIn(copy).forEach((image) => (image.loading = 'eager'))
  return copy
}

/** All images, including those of stored markup, which stands in a shadow root. */
const imagesIn = (parent: ParentNode): HTMLImageElement[] => [
  ...parent.querySelectorAll('img'),
  ...[...parent.querySelectorAll('*')].flatMap(({ shadowRoot }) => (shadowRoot ? imagesIn(shadowRoot) : [])),
]

const arrival = (link: Element) =>
  new Promise((over) => ['load', 'error'].forEach((outcome) => link.addEventListener(outcome, over)))
