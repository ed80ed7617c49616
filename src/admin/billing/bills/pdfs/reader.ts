import { LANG } from '@/common/language/texts'
import { createElement, createLink, showStoredPdfs } from './pdfPage'

void showStoredPdfs((pdfs) => {
  const options = pdfs.map(({ name }, at) => createElement('option', {}, `${at + 1} / ${pdfs.length}: ${name}`))
  const select = createElement('select', { ariaLabel: LANG.PDF }, ...options)
  select.onchange = () => showPdf(select.selectedIndex)
  const previous = createElement('button', { onclick: () => showPdf(select.selectedIndex - 1) }, LANG.PREVIOUS)
  const next = createElement('button', { onclick: () => showPdf(select.selectedIndex + 1) }, LANG.NEXT)
  // Opens the PDF in a new window, for phones whose browsers can't show a PDF in a frame.
  const link = createLink(pdfs[0]!, LANG.VIEW)
  const frame = createElement('iframe', { title: LANG.PDF, referrerPolicy: 'no-referrer' })

  function showPdf(index: number) {
    select.selectedIndex = index
    frame.src = link.href = pdfs[index]!.url
    previous.disabled = index === 0
    next.disabled = index === pdfs.length - 1
  }

  showPdf(0)
  return [createElement('div', { className: 'row' }, previous, createElement('div', {}, select), next, link), frame]
})
