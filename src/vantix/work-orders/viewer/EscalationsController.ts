import { rowsOf } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { WorkOrderService } from '@/vantix/api/WorkOrderService'
import type { WorkOrderEscalation } from '@/vantix/records/workOrder'

export class EscalationsController extends Controller {
  escalations: WorkOrderEscalation[] = []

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

  private async load(): Promise<void> {
    const reply = await this.newest('escalations', WorkOrderService.getEscalations({ wo_id: this.wo_id }))
    this.escalations = rowsOf<WorkOrderEscalation>(reply).rows
  }
}
