import { LANG } from '../language/texts'
import { openBlankWindow } from './windows'

const PRINT_STYLES = `body { background: none } .no-print { display: none } thead { display: table-header-group }
  tr { break-inside: avoid } .printed { width: 100%; border-collapse: collapse; font-size: 10pt }
  .printed :is(th, td) { padding: 3pt 5pt; border: 1px solid #999; text-align: start } .printed th { white-space: normal }
  .printed :is(td, th).amount { text-align: end } .printed .unbroken { white-space: nowrap } .printed .totals { font-weight: 600 }
  header + .printed { margin-top: 8pt } body:has(.landscape) { page: landscape } @page landscape { size: landscape }
  .document { max-width: none; padding: 0; border: 0 }`

/**
 * Prints the content of one element in a separate window, with the app's styles. The element may be hidden on the
 * screen. Parts with the class `no-print` are left out.
 */
export async function printSelected(
  elementOrId: Element | string,
  title = LANG.QR_PRINT,
  openedWindow?: Window,
): Promise<void> {
  const source = typeof elementOrId === 'string' ? document.getElementById(elementOrId) : elementOrId
  const printWindow = source && (openedWindow ?? openBlankWindow('PRINT'))
  if (!printWindow) return

  const { head, body } = printWindow.document
  const styles = [...document.querySelectorAll('link[rel=stylesheet], link[rel=icon], style')].map(copyStyleElement)
  head.replaceChildren(...styles, Object.assign(document.createElement('style'), { textContent: PRINT_STYLES }))
  body.replaceChildren(...copyForPrinting(source).childNodes)
  printWindow.document.title = title
  printWindow.focus()

  const stylesheets = [...head.querySelectorAll('link[rel=stylesheet]')].map(waitForStylesheet)
  await Promise.allSettled([...stylesheets, ...getAllImages(body).map((image) => image.decode())])
  printWindow.print()
}

/** Makes the address of a stylesheet absolute, because the new window has no address of its own. */
function copyStyleElement(style: Element): Node {
  const copy = style.cloneNode(true)
  return style instanceof HTMLLinkElement ? Object.assign(copy, { href: style.href }) : copy
}

/** The copy of a canvas would be blank, so each canvas is replaced by an image of its content. */
function copyForPrinting(source: Element): Element {
  const copy = source.cloneNode(true) as Element
  const copiedElements = copy.querySelectorAll('*')
  source.querySelectorAll('*').forEach(({ shadowRoot }, at) => {
    // Chromium before 124 doesn't copy shadow roots, so the printed page would be empty.
    if (!shadowRoot || copiedElements[at]!.shadowRoot) return
    copiedElements[at]!.attachShadow({ mode: 'open' }).append(
      ...[...shadowRoot.childNodes].map((node) => node.cloneNode(true)),
    )
  })
  const canvases = source.querySelectorAll('canvas')
  copy.querySelectorAll('canvas').forEach((copiedCanvas, at) => {
    copiedCanvas.replaceWith(Object.assign(new Image(), { src: canvases[at]!.toDataURL() }))
  })
  // An image with `loading="lazy"` would never load in the new window, and `printSelected` would wait for it for ever.
  getAllImages(copy).forEach((image) => (image.loading = 'eager'))
  return copy
}

/** Also finds the images of stored HTML, which is rendered in a shadow root. */
const getAllImages = (parent: ParentNode): HTMLImageElement[] => [
  ...parent.querySelectorAll('img'),
  ...[...parent.querySelectorAll('*')].flatMap(({ shadowRoot }) => (shadowRoot ? getAllImages(shadowRoot) : [])),
]

const waitForStylesheet = (link: Element) =>
  new Promise((resolve) => ['load', 'error'].forEach((eventName) => link.addEventListener(eventName, resolve)))
