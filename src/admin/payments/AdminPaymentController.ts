import { handOver } from '../services/handOver'
import { Screen } from '../shell/Screen'
import { Views } from '../shell/Views'
import { HEADINGS } from './sections'

/** The payment console. Payment entry is heavy, and so is created by its view, `NewPayment`. */
export class AdminPaymentController extends Screen {
  readonly page = this.has(new Views(this.shell, HEADINGS))

  override start(): void {
    if (handOver.peek('objCtrl') || handOver.peek('dataShare')) this.page.show('create')
  }
}
