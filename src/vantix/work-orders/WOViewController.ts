import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { WorkOrderService } from '../api/WorkOrderService'
import type { WorkOrder } from '../records/workOrder'

/** The delay before printing, so that the instructions, comments and pictures can load. */
const PRINT_DELAY_MS = 4000

/** The page of a single work order, which a link opens. If the address contains `?print`, it is also printed. */
export class WOViewController extends Controller {
  /** Contains one work order, or none if the number is unknown. */
  readonly foundWorkOrders = this.addController(
    new LoadedRecord(
      () => WorkOrderService.getWorkOrderBySequence({ sequence: this.sequence }),
      getRowsIfList<WorkOrder>,
    ),
  )

  constructor(
    private readonly sequence: string,
    private readonly shouldPrint: boolean,
  ) {
    super()
  }

  override async start(): Promise<void> {
    const isLoaded = await this.foundWorkOrders.load()
    if (isLoaded && this.shouldPrint) this.runLater('print', PRINT_DELAY_MS, () => window.print())
  }
}
