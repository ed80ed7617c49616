import { Controller } from '@/common/screen/Controller'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { WorkOrderService } from '../api/WorkOrderService'
import type { WorkOrder } from '../records/workOrder'

/** Time for the viewer to load its instructions, comments and pictures. */
const PRINT_DELAY = 4000

/** A work order on a page of its own, which a link opens or prints. */
export class WOViewController extends Controller {
  /** A list of one, or an empty one. */
  readonly found = this.has(
    new Loaded(() => WorkOrderService.getWorkOrderBySequence({ sequence: this.sequence }), listIn<WorkOrder>),
  )

  constructor(
    private readonly sequence: string,
    private readonly prints: boolean,
  ) {
    super()
  }

  override async start(): Promise<void> {
    const isAnswered = await this.found.load()
    if (isAnswered && this.prints) this.later('print', PRINT_DELAY, () => window.print())
  }
}
