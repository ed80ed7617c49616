import { toWebAddress } from '../http/address'
import { LANG } from '../language/texts'
import { toast } from '../toast'

/** `content` is the content of the file or its address. An address that would run a script is refused. */
export function download(content: Blob | string, name: string): void {
  if (typeof content !== 'string') {
    const href = URL.createObjectURL(content)
    clickLink({ href, download: name })
    // Some browsers read the address only after the person has chosen a folder.
    setTimeout(() => URL.revokeObjectURL(href), 60_000)
  } else if (/^(data|blob):/.test(content)) clickLink({ href: content, download: name })
  // Browsers open a file from another host and don't save it. Therefore, it gets a new window, so that the app stays
  // open.
  else if (toWebAddress(content)) clickLink({ href: content, download: name, target: '_blank', rel: 'noreferrer' })
  else toast('error', LANG.INVALID_DATA)
}

const clickLink = (link: Partial<HTMLAnchorElement>) => Object.assign(document.createElement('a'), link).click()
