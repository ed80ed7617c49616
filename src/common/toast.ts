// Plain DOM, because a page's first replies may arrive before the framework does.

export type Tone = 'success' | 'info' | 'warning' | 'error'

interface ToastOptions {
  timeout?: number
  /** Names the action. `withdrawToasts` ends its bad news when it succeeds after all. */
  about?: string
}

const shown = () => [...document.querySelectorAll<HTMLElement>('.toasts > *')]

/** A message that goes by itself. A list shows as lines. */
export function toast(tone: Tone, message: string | readonly string[] | undefined, options: ToastOptions = {}): void {
  const text = [message ?? []].flat().join('\n')
  if (!text.trim()) return

  const region = document.querySelector<HTMLElement>('.toasts') ?? createRegion()
  // Ten requests that fail for one reason are one piece of news.
  for (const note of shown()) if (note.textContent === text) note.remove()

  const isBad = tone === 'error' || tone === 'warning'
  const note = Object.assign(document.createElement('div'), { className: 'notice', textContent: text })
  note.dataset.tone = tone
  if (isBad && options.about) note.dataset.about = options.about
  note.setAttribute('role', isBad ? 'alert' : 'status')
  region.append(note)
  setTimeout(() => note.remove(), options.timeout ?? (isBad ? 7000 : 3000))

  // What was shown last lies on top, also of an open dialog.
  region.hidePopover?.()
  region.showPopover?.()
}

export function withdrawToasts(about: string): void {
  for (const note of shown()) if (note.dataset.about === about) note.remove()
}

function createRegion(): HTMLElement {
  return document.body.appendChild(
    Object.assign(document.createElement('div'), { className: 'toasts', popover: 'manual' }),
  )
}
