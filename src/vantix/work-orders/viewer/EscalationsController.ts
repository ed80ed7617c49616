import { WholeList } from '@/common/ui/lists/WholeList'
import { WorkOrderService } from '@/vantix/api/WorkOrderService'
import type { WorkOrderEscalation } from '@/vantix/records/workOrder'

export class EscalationsController extends WholeList<WorkOrderEscalation> {
  constructor(wo_id: number) {
    super(() => WorkOrderService.getEscalations({ wo_id }))
  }

  get reachedEscalations(): WorkOrderEscalation[] {
    return this.allRows.filter(({ el: reachedLevels }) => reachedLevels[0]?.Name)
  }

  /** Returns the time in seconds since 1970, or undefined if this level was not reached. */
  getReachedTime({ el: reachedLevels }: WorkOrderEscalation, level: { _ID: number }): number | undefined {
    return reachedLevels.find(({ _ID }) => _ID === level._ID)?.at
  }
}
