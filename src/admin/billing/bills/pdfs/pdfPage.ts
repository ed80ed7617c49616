import { getHandedOverPdfs } from '@/admin/services/pdfHandOver'
import { getFileName } from '@/common/files/fileNames'
import { toAbsoluteUrl } from '@/common/http/address'
import { setLanguage } from '@/common/language/setLanguage'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'

export interface Pdf {
  url: string
  name: string
}

export function element<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Record<string, unknown>,
  ...children: (Node | string)[]
) {
  const made = document.createElement(tag)
  Object.assign(made, properties)
  made.append(...children)
  return made
}

export const linkTo = ({ url }: Pdf, text: string) =>
  element('a', { href: url, target: '_blank', rel: 'noreferrer' }, text)

/** Fills the page with what `draw` makes of the PDFs that were handed over. */
export async function startPdfPage(draw: (pdfs: Pdf[]) => Node[]): Promise<void> {
  // The setting is meant from an app's page, and these lie three folders deeper.
  const app = new URL('../../../', location.href)
  Object.assign(globalThis, { LANG_FILE_PATH: new URL(settings.LANG_FILE_PATH, app).href })
  await setLanguage()
  const pdfs = getHandedOverPdfs().map((url, at) => {
    return { url, name: getFileName(new URL(toAbsoluteUrl(url)).pathname) ?? `${at + 1}.pdf` }
  })
  const content = pdfs.length ? draw(pdfs) : [element('p', { className: 'notice' }, LANG.NO_RECORDS_FOUND)]
  document.querySelector('main')!.replaceChildren(...content)
}
