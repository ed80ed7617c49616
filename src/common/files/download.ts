import { toWebAddress } from '../http/address'
import { LANG } from '../language/texts'
import { toast } from '../toast'

/** Hands the person a file: content made here, or what an address holds. An address that would run is refused. */
export function download(content: Blob | string, name: string): void {
  if (typeof content !== 'string') {
    const href = URL.createObjectURL(content)
    clickLink({ href, download: name })
    // Some browsers read the address only after the person has chosen a folder.
    setTimeout(() => URL.revokeObjectURL(href), 60_000)
  } else if (/^(data|blob):/.test(content)) clickLink({ href: content, download: name })
  // A browser shows another host's file instead of saving it, so it gets a new window and the app stays open.
  else if (toWebAddress(content)) clickLink({ href: content, download: name, target: '_blank', rel: 'noreferrer' })
  else toast('error', LANG.INVALID_DATA)
}

const clickLink = (link: Partial<HTMLAnchorElement>) => Object.assign(document.createElement('a'), link).click()
