// Passes the addresses of several PDFs to the reader page or the download page through `localStorage`.
import { toWebAddress } from '@/common/http/address'
import { readStoredJson } from '@/common/session/storedValue'
import { openPopupWindow } from '@/common/ui/windows'

const STORAGE_KEY = 'download_pdf_urls'

const READER_WINDOW =
  'height=800,width=850,left=100,top=100,resizable=yes,scrollbars=yes,toolbar=yes,menubar=no,location=no,directories=no, status=yes'

function openPdfPage(page: string, urls: readonly string[], features: string): void {
  localStorage.setItem(STORAGE_KEY, JSON.stringify(urls))
  openPopupWindow(`common/module/${page}.html`, features)
}

export const openPdfReader = (urls: readonly string[]) => openPdfPage('view/pdf-reader', urls, READER_WINDOW)

export const openPdfDownload = (urls: readonly string[]) => openPdfPage('download/download-pdf', urls, '')

/** Ignores everything that is not an http(s) address. */
export const getStoredPdfUrls = () => [readStoredJson(STORAGE_KEY)].flat().flatMap((url) => toWebAddress(url) ?? [])
