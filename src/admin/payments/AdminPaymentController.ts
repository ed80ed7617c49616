import { screenHandover } from '../services/handOver'
import { AdminScreen } from '../shell/Screen'
import { ViewStack } from '../shell/Views'
import { PaymentListController } from './list/PaymentListController'
import type { PaymentTools } from './PaymentTools'
import { VIEW_HEADINGS } from './sections'

/** The payment console. What one view needs and no other, such as payment entry, that view creates itself. */
export class AdminPaymentController extends AdminScreen {
  readonly page = this.addController(new ViewStack(this.shell, VIEW_HEADINGS))
  readonly list = this.addController(new PaymentListController())
  private tools?: PaymentTools

  override start(): void {
    void this.shell.society.loadConfigurationsOnce()
    if (screenHandover.peek('objCtrl') || screenHandover.peek('dataShare')) this.page.show('create')
    void this.list.getPreviousPayments(30)
  }

  /** The tools load at their first use, so that the list does not wait for them. */
  async runWithTools(action: (tools: PaymentTools) => unknown): Promise<void> {
    const toolsModule = await this.latestResult('tools', import('./PaymentTools'))
    if (!toolsModule) return
    this.tools ??= this.addController(new toolsModule.PaymentTools(this.list))
    await action(this.tools)
  }
}
