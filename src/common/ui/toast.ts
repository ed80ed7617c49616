// Plain DOM, because a page's first replies may arrive before the framework does.

export type Tone = 'success' | 'info' | 'warning' | 'error'

/** A message that goes by itself, and never takes a tap that was meant for the page. A list shows as lines. */
export function toast(tone: Tone, message: string | readonly string[] | undefined, timeout?: number): void {
  const text = [message ?? []].flat().join('\n')
  if (!text.trim()) return

  const region = document.querySelector<HTMLElement>('.toasts') ?? createRegion()
  // Ten requests that fail for one reason are one piece of news.
  for (const shown of [...region.children]) if (shown.textContent === text) shown.remove()

  const isBad = tone === 'error' || tone === 'warning'
  const note = Object.assign(document.createElement('div'), { className: 'notice', textContent: text })
  note.dataset.tone = tone
  note.setAttribute('role', isBad ? 'alert' : 'status')
  region.append(note)
  setTimeout(() => note.remove(), timeout ?? (isBad ? 7000 : 3000))

  // What was shown last lies on top, also of an open dialog.
  region.hidePopover?.()
  region.showPopover?.()
}

function createRegion(): HTMLElement {
  return document.body.appendChild(
    Object.assign(document.createElement('div'), { className: 'toasts', popover: 'manual' }),
  )
}
