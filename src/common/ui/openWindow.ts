import { LANG } from '../language/texts'
import { toast } from '../toast'

/** Says so when the browser blocks it. */
export function openWindow(address: string, name: string, features?: string): Window | null {
  const opened = window.open(address, name, features)
  if (!opened) toast('warning', LANG.WINDOW_BLOCKED)
  return opened
}

/** For a page that the app writes itself. */
export const openBlankWindow = (name: string, features?: string) => openWindow('', name, features)
