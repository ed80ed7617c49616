import { Screen } from '../shell/Screen'
import { TaxesController } from './taxes/TaxesController'

/** The tariff screen. */
export class BillingConfigController extends Screen {
  readonly taxes = this.has(new TaxesController())

  override start(): void {
    this.taxes.start()
  }
}
