// Several PDFs reach the reader page and the download page through the browser's store.
import { toWebAddress } from '@/common/http/address'
import { readStoredJson } from '@/common/session/stored'
import { openPopupWindow } from '@/common/ui/windows'

const KEY = 'download_pdf_urls'

const READER_WINDOW =
  'height=800,width=850,left=100,top=100,resizable=yes,scrollbars=yes,toolbar=yes,menubar=no,location=no,directories=no, status=yes'

function handTo(page: string, urls: readonly string[], features: string): void {
  localStorage.setItem(KEY, JSON.stringify(urls))
  openPopupWindow(`common/module/${page}.html`, features)
}

export const openPdfReader = (urls: readonly string[]) => handTo('view/pdf-reader', urls, READER_WINDOW)

export const openPdfDownload = (urls: readonly string[]) => handTo('download/download-pdf', urls, '')

/** What is no http(s) address is left out. */
export const getHandedOverPdfs = () => [readStoredJson(KEY)].flat().flatMap((url) => toWebAddress(url) ?? [])
