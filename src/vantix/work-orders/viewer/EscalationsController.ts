import { isList, rowsOf } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { WorkOrderService } from '@/vantix/api/WorkOrderService'
import type { WorkOrderEscalation } from '@/vantix/records/workOrder'

export class EscalationsController extends Controller {
  escalations: WorkOrderEscalation[] = []
  /** Why they could not be loaded. */
  reason?: string

  constructor(private readonly wo_id: number) {
    super()
  }

  get reached(): WorkOrderEscalation[] {
    return this.escalations.filter(({ el }) => el[0]?.Name)
  }

  override start(): void {
    void this.load()
  }

  /** In seconds since 1970; undefined for a level that is not reached. */
  reachedAt({ el }: WorkOrderEscalation, level: { _ID: number }): number | undefined {
    return el.find(({ _ID }) => _ID === level._ID)?.at
  }

  async load(): Promise<void> {
    const request = WorkOrderService.getEscalations({ wo_id: this.wo_id })
    const outcome = await this.outcomeOf('escalations', request, isList)
    if (!outcome) return
    this.reason = outcome.reason
    if (outcome.reply) this.escalations = rowsOf<WorkOrderEscalation>(outcome.reply).rows
  }
}
