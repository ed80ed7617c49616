import { Controller } from '@/common/screen/Controller'

const stored = (): string | undefined => history.state?.openWorkOrder

/** Which work order is open. It is an entry of the browser's history: Back closes it, and a reload returns to it. */
export class OpenInHistory extends Controller {
  uuid = stored()

  override start(): void {
    const follow = () => (this.uuid = stored())
    addEventListener('popstate', follow)
    this.onEnd(() => removeEventListener('popstate', follow))
  }

  /** One entry serves all that are opened in a row, so that one Back leads to the list. */
  open(uuid: string): void {
    history[stored() ? 'replaceState' : 'pushState']({ ...history.state, openWorkOrder: uuid }, '')
    this.uuid = uuid
  }

  close(): void {
    // Going back takes a moment, in which a second tap would leave the page.
    if (this.uuid && stored()) history.back()
    this.uuid = undefined
  }
}
