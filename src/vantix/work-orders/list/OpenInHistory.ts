import { Controller } from '@/common/screen/Controller'
import { closeOnBack } from '@/common/ui/dialogs/backStack'

/** Which work order is open. Back closes it, and the browser's history keeps it, so that a reload returns to it. */
export class OpenInHistory extends Controller {
  uuid: string | undefined = history.state?.openWorkOrder

  constructor(private readonly behind: () => boolean) {
    super()
  }

  override start(): void {
    this.onEnd(closeOnBack(() => this.uuid, this.close, { behind: this.behind }))
  }

  open(uuid: string | undefined): void {
    history.replaceState({ ...history.state, openWorkOrder: uuid }, '')
    this.uuid = uuid
  }

  close(): void {
    this.open(undefined)
  }
}
