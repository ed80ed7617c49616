import { download } from '@/common/files/download'
import { LANG } from '@/common/language/texts'
import { createElement, createLink, showStoredPdfs, type Pdf } from './pdfPage'

/** Browsers ignore some downloads if they start too quickly after each other. */
const PAUSE_MS = 200

async function downloadPdf({ url, name }: Pdf): Promise<boolean> {
  try {
    const response = await fetch(url, { credentials: 'omit', referrerPolicy: 'no-referrer' })
    if (response.ok) download(await response.blob(), name)
    return response.ok
  } catch {
    return false
  }
}

async function downloadPdfs(rows: { pdf: Pdf; statusElement: HTMLElement }[]): Promise<void> {
  for (const { pdf, statusElement } of rows) {
    const isDownloaded = await downloadPdf(pdf)
    statusElement.textContent = isDownloaded ? LANG.DONE : LANG.COULD_NOT_LOAD
    statusElement.className = isDownloaded ? 'muted' : 'problem'
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS))
  }
}

void showStoredPdfs((pdfs) => {
  const rows = pdfs.map((pdf) => ({
    pdf,
    statusElement: createElement('span', { className: 'muted' }, LANG.PLEASE_WAIT),
  }))
  void downloadPdfs(rows)
  const items = rows.map(({ pdf, statusElement }) =>
    createElement('li', {}, createLink(pdf, pdf.name), ' – ', statusElement),
  )
  return [createElement('h1', {}, LANG.DOWNLOAD), createElement('ol', { ariaLive: 'polite' }, ...items)]
})
