import { valuesForNextScreen } from '../services/valuesForNextScreen'
import { AdminScreen } from '../shell/AdminScreen'
import { ViewStack } from '../shell/ViewStack'
import { PaymentListController } from './list/PaymentListController'
import type { PaymentTools } from './PaymentTools'
import { VIEW_HEADINGS } from './sections'

/** The payment console with its list. The other views, such as payment entry, create their own controllers. */
export class AdminPaymentController extends AdminScreen {
  readonly page = this.addController(new ViewStack(this.shell, VIEW_HEADINGS))
  readonly list = this.addController(new PaymentListController())
  private tools?: PaymentTools

  override start(): void {
    void this.shell.society.loadConfigurationsOnce()
    if (valuesForNextScreen.peek('objCtrl') || valuesForNextScreen.peek('dataShare')) this.page.show('create')
    void this.list.getPreviousPayments(30)
  }

  /** Loads the code of `PaymentTools` at the first use, so that the list of payments appears sooner. */
  async runWithPaymentTools(action: (tools: PaymentTools) => unknown): Promise<void> {
    const toolsModule = await this.getResultIfLatest('tools', import('./PaymentTools'))
    if (!toolsModule) return
    this.tools ??= this.addController(new toolsModule.PaymentTools(this.list))
    await action(this.tools)
  }
}
