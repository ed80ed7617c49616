// Passes the addresses of several PDFs to the reader page or the download page through `localStorage`.
import { toWebAddress } from '@/common/http/address'
import { readStoredJson } from '@/common/session/storedValue'
import { openPopupWindow } from '@/common/ui/windows'

const PDF_URLS_KEY = 'download_pdf_urls'

const READER_WINDOW =
  'height=800,width=850,left=100,top=100,resizable=yes,scrollbars=yes,toolbar=yes,menubar=no,location=no,directories=no, status=yes'

function storeUrlsAndOpenPage(page: string, urls: readonly string[], windowFeatures: string): void {
  localStorage.setItem(PDF_URLS_KEY, JSON.stringify(urls))
  openPopupWindow(`common/module/${page}.html`, windowFeatures)
}

export const openPdfReader = (urls: readonly string[]) => storeUrlsAndOpenPage('view/pdf-reader', urls, READER_WINDOW)

export const openPdfDownload = (urls: readonly string[]) => storeUrlsAndOpenPage('download/download-pdf', urls, '')

export const getStoredPdfUrls = () => [readStoredJson(PDF_URLS_KEY)].flat().flatMap((url) => toWebAddress(url) ?? [])
