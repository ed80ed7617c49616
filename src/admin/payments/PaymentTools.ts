import { Controller } from '@/common/screen/Controller'
import { BounceController } from './changes/BounceController'
import { PaymentChangesController } from './changes/PaymentChangesController'
import { PaymentEditController } from './changes/PaymentEditController'
import { OlderRecordsController } from './changes/OlderRecordsController'
import type { PaymentListController } from './list/PaymentListController'
import { ReceiptsController } from './list/ReceiptsController'
import { PaymentRequestController } from './online/PaymentRequestController'
import { currentPayment } from './paymentRow'

/** All that can be done from the console's list, one controller for each subject. */
export class PaymentTools extends Controller {
  readonly receipts: ReceiptsController
  readonly edits: PaymentEditController
  readonly changes: PaymentChangesController
  readonly bounces: BounceController
  readonly older: OlderRecordsController
  readonly requests: PaymentRequestController

  constructor(list: PaymentListController) {
    super()
    this.receipts = this.addController(new ReceiptsController(list))
    this.edits = this.addController(
      new PaymentEditController(currentPayment, ({ flat_no }) => list.searchItems('Flat', [flat_no])),
    )
    this.changes = this.addController(new PaymentChangesController(list))
    this.bounces = this.addController(new BounceController(list))
    this.older = this.addController(new OlderRecordsController(list))
    this.requests = this.addController(new PaymentRequestController(list))
  }
}
