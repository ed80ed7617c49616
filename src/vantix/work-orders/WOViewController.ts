import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { WorkOrderService } from '../api/WorkOrderService'
import type { WorkOrder } from '../records/workOrder'

/** Time for the viewer to load its instructions, comments and pictures. */
const PRINT_DELAY = 4000

/** A work order on a page of its own, which a link opens or prints. */
export class WOViewController extends Controller {
  /** A list of one, or an empty one. */
  readonly found = this.addController(
    new LoadedRecord(
      () => WorkOrderService.getWorkOrderBySequence({ sequence: this.sequence }),
      getRowsIfList<WorkOrder>,
    ),
  )

  constructor(
    private readonly sequence: string,
    private readonly prints: boolean,
  ) {
    super()
  }

  override async start(): Promise<void> {
    const isAnswered = await this.found.load()
    if (isAnswered && this.prints) this.runLater('print', PRINT_DELAY, () => window.print())
  }
}
