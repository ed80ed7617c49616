import { download } from '@/common/files/download'
import { LANG } from '@/common/language/texts'
import { element, linkTo, startPdfPage, type Pdf } from './pdfPage'

/** A browser drops downloads that follow each other too closely. */
const PAUSE_MS = 200

async function save({ url, name }: Pdf): Promise<boolean> {
  try {
    const response = await fetch(url, { credentials: 'omit', referrerPolicy: 'no-referrer' })
    if (response.ok) download(await response.blob(), name)
    return response.ok
  } catch {
    return false
  }
}

async function saveAll(rows: { pdf: Pdf; state: HTMLElement }[]): Promise<void> {
  for (const { pdf, state } of rows) {
    const isSaved = await save(pdf)
    state.textContent = isSaved ? LANG.DONE : LANG.COULD_NOT_LOAD
    state.className = isSaved ? 'muted' : 'problem'
    await new Promise((over) => setTimeout(over, PAUSE_MS))
  }
}

void startPdfPage((pdfs) => {
  const rows = pdfs.map((pdf) => ({ pdf, state: element('span', { className: 'muted' }, LANG.PLEASE_WAIT) }))
  void saveAll(rows)
  const items = rows.map(({ pdf, state }) => element('li', {}, linkTo(pdf, pdf.name), ' – ', state))
  return [element('h1', {}, LANG.DOWNLOAD), element('ol', { ariaLive: 'polite' }, ...items)]
})
