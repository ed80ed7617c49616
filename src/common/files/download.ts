import { toWebAddress } from '../http/address'
import { LANG } from '../language/texts'
import { toast } from '../toast'

/** `content` is the content of the file or its address. An address that would run a script is refused. */
export function download(content: Blob | string, name: string): void {
  if (typeof content !== 'string') {
    const href = URL.createObjectURL(content)
    clickNewLink({ href, download: name })
    // The address stays valid for a minute, because some browsers read it only after the person has chosen a folder.
    setTimeout(() => URL.revokeObjectURL(href), 60_000)
  } else if (/^(data|blob):/.test(content)) clickNewLink({ href: content, download: name })
  // Browsers open a file from another host and don't save it. Therefore, it gets a new window, so that the app stays
  // open.
  else if (toWebAddress(content)) clickNewLink({ href: content, download: name, target: '_blank', rel: 'noreferrer' })
  else toast('error', LANG.INVALID_DATA)
}

const clickNewLink = (link: Partial<HTMLAnchorElement>) => Object.assign(document.createElement('a'), link).click()
