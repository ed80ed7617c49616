import { getStoredPdfUrls } from '@/admin/services/pdfPages'
import { getFileName } from '@/common/files/fileNames'
import { toAbsoluteUrl } from '@/common/http/address'
import { setLanguage } from '@/common/language/setLanguage'
import { LANG } from '@/common/language/texts'
import { settings } from '@/common/settings'

export interface Pdf {
  url: string
  name: string
}

export function createElement<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  properties: Record<string, unknown>,
  ...children: (Node | string)[]
) {
  const element = document.createElement(tag)
  Object.assign(element, properties)
  element.append(...children)
  return element
}

export const createLink = ({ url }: Pdf, text: string) =>
  createElement('a', { href: url, target: '_blank', rel: 'noreferrer' }, text)

/** Shows what `createContent` returns for the PDFs. The app stored the PDFs' addresses before it opened this page. */
export async function showStoredPdfs(createContent: (pdfs: Pdf[]) => Node[]): Promise<void> {
  // `LANG_FILE_PATH` is relative to the app's page. The PDF pages are three folders deeper.
  const appFolder = new URL('../../../', location.href)
  Object.assign(globalThis, { LANG_FILE_PATH: new URL(settings.LANG_FILE_PATH, appFolder).href })
  await setLanguage()
  const pdfs = getStoredPdfUrls().map((url, at) => {
    return { url, name: getFileName(new URL(toAbsoluteUrl(url)).pathname) ?? `${at + 1}.pdf` }
  })
  const content = pdfs.length
    ? createContent(pdfs)
    : [createElement('p', { className: 'notice' }, LANG.NO_RECORDS_FOUND)]
  document.querySelector('main')!.replaceChildren(...content)
}
