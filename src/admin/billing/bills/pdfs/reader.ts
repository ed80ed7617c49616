import { LANG } from '@/common/language/texts'
import { element, linkTo, startPdfPage } from './pdfPage'

void startPdfPage((pdfs) => {
  const options = pdfs.map(({ name }, at) => element('option', {}, `${at + 1} / ${pdfs.length}: ${name}`))
  const list = element('select', { ariaLabel: LANG.PDF }, ...options)
  list.onchange = () => show(list.selectedIndex)
  const previous = element('button', { onclick: () => show(list.selectedIndex - 1) }, LANG.PREVIOUS)
  const next = element('button', { onclick: () => show(list.selectedIndex + 1) }, LANG.NEXT)
  // A phone's browser shows no PDF in a frame.
  const link = linkTo(pdfs[0]!, LANG.VIEW)
  const frame = element('iframe', { title: LANG.PDF, referrerPolicy: 'no-referrer' })

  function show(at: number) {
    list.selectedIndex = at
    frame.src = link.href = pdfs[at]!.url
    previous.disabled = at === 0
    next.disabled = at === pdfs.length - 1
  }

  show(0)
  return [element('div', { className: 'row' }, previous, element('div', {}, list), next, link), frame]
})
