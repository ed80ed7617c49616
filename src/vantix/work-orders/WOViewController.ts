import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { WorkOrderService } from '../api/WorkOrderService'
import type { WorkOrder } from '../records/workOrder'

/** Time for the viewer to load its instructions, comments and pictures. */
const PRINT_DELAY_MS = 4000

/** A work order on a page of its own, which a link opens or prints. */
export class WOViewController extends Controller {
  /** A list of one, or an empty one. */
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
