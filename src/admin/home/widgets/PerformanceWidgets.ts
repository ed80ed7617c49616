import { VantixService } from '@/admin/services/VantixService'
import type { ApiReply } from '@/common/http/reply'
import { ago, type Count } from './periods'
import { Widgets } from './Widgets'

/** How work orders are got through, and by whom. Each record keeps the period that was last chosen. */
export class PerformanceWidgets extends Widgets {
  empPerformance: { sort: 'top' | 'bottom'; empQuantity: Count; duration?: Count } = { sort: 'top', empQuantity: '5' }
  vmsAttendance: { duration?: Count; data?: unknown } = {}
  woRatio: { duration?: Count } = {}
  woCompletion: { duration?: Count } = {}
  pmCompliance: { duration?: Count } = {}
  pmComplianceData?: unknown

  /** Of planned maintenance: what each employee was given, and has completed. */
  readonly pmComplianceKpi = this.widget({
    id: 'pmCompliance',
    period: (months: Count) => {
      this.pmComplianceData = [['Employee', 'Assigned', 'Completed']]
      return ago((this.pmCompliance.duration = months))
    },
    request: VantixService.getPmCompliance,
    rows: ({ data }: ApiReply) => (this.pmComplianceData = data ?? this.pmComplianceData),
  })
}
