import { handOver } from '../services/handOver'
import { Screen } from '../shell/Screen'
import { Views } from '../shell/Views'
import { PaymentListController } from './list/PaymentListController'
import type { PaymentTools } from './PaymentTools'
import { HEADINGS } from './sections'

/** The payment console. What one view needs and no other, such as payment entry, that view creates itself. */
export class AdminPaymentController extends Screen {
  readonly page = this.has(new Views(this.shell, HEADINGS))
  readonly list = this.has(new PaymentListController())
  private tools?: PaymentTools

  override start(): void {
    void this.shell.society.needConfigurations()
    if (handOver.peek('objCtrl') || handOver.peek('dataShare')) this.page.show('create')
    void this.list.getPreviousPayments(30)
  }

  /** The tools load at their first use, so that the list does not wait for them. */
  async use(action: (tools: PaymentTools) => unknown): Promise<void> {
    const loaded = await this.newest('tools', import('./PaymentTools'))
    if (!loaded) return
    this.tools ??= this.has(new loaded.PaymentTools(this.list))
    await action(this.tools)
  }
}
