import { Controller } from '@/common/screen/Controller'
import { BounceController } from './changes/BounceController'
import { PaymentChangesController } from './changes/PaymentChangesController'
import { PaymentEditController } from './changes/PaymentEditController'
import { OlderRecordsController } from './changes/OlderRecordsController'
import type { PaymentListController } from './list/PaymentListController'
import { ReceiptsController } from './list/ReceiptsController'
import { PaymentRequestController } from './online/PaymentRequestController'
import { loadCurrentPayment } from './paymentRow'

export class PaymentTools extends Controller {
  readonly receiptsController: ReceiptsController
  readonly editController: PaymentEditController
  readonly changesController: PaymentChangesController
  readonly bounceController: BounceController
  readonly olderRecordsController: OlderRecordsController
  readonly requestController: PaymentRequestController

  constructor(list: PaymentListController) {
    super()
    this.receiptsController = this.addController(new ReceiptsController(list))
    this.editController = this.addController(
      new PaymentEditController(loadCurrentPayment, ({ flat_no }) => list.searchItems('Flat', [flat_no])),
    )
    this.changesController = this.addController(new PaymentChangesController(list))
    this.bounceController = this.addController(new BounceController(list))
    this.olderRecordsController = this.addController(new OlderRecordsController(list))
    this.requestController = this.addController(new PaymentRequestController(list))
  }
}
