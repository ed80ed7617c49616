import { Screen } from '../shell/Screen'
import { Views } from '../shell/Views'
import { CommonPaymentController } from './entry/CommonPaymentController'
import { takeHandOvers } from './entry/takeHandOvers'
import { HEADINGS } from './sections'

/** The payment console. */
export class AdminPaymentController extends Screen {
  readonly page = this.has(new Views(this.shell, HEADINGS))
  readonly entry = this.has(new CommonPaymentController())

  override start(): void {
    this.entry.start()
    if (takeHandOvers(this.entry)) this.page.show('create')
  }
}
