import { num } from '@/common/format/numbers'
import type { Amount } from '@/common/format/money'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { globalCons } from '@/common/society/globalCons'
import { shares } from './charts'
import { Widgets } from './Widgets'

type Gaps = Partial<Record<'not_email' | 'not_alt_email' | 'not_phone' | 'not_alt_phone_no', Amount>>

/** The slices overlap: a vacant unit, or one without a phone, counts among the owners' too. */
function occupancyChart(gaps: Gaps) {
  const { count, tenantCount = 0, vacantCount = 0 } = globalCons
  const slices = [
    { label: LANG.OWNERS, value: count.resident - tenantCount },
    { label: LANG.TENANTS, value: tenantCount, isPulledOut: true },
    { label: LANG.VACANTS, value: vacantCount },
    { label: LANG.OWNERS_WITHOUT_EMAIL, value: num(gaps.not_email) || 0, isPulledOut: true },
    { label: LANG.TENANTS_WITHOUT_EMAIL, value: num(gaps.not_alt_email) || 0 },
    { label: LANG.OWNERS_WITHOUT_PHONE, value: num(gaps.not_phone) || 0, isPulledOut: true },
    { label: LANG.TENANTS_WITHOUT_PHONE, value: num(gaps.not_alt_phone_no) || 0 },
  ]
  return shares({ kind: 'doughnut', title: LANG.UNIT_COUNT_TITLE, slices })
}

/** Who lives in the units, and who cannot be reached. */
export class UnitWidgets extends Widgets {
  notAvailEMCount: Gaps = {}
  showUDChrt = false

  readonly unitDetailsChart = this.widget({
    id: 'piechart_units',
    request: () => DataService.getRequest('getusersnotavailemailphonecount'),
    rows: ({ data = {} }: ApiReply<Gaps>) => {
      this.showUDChrt = true
      return (this.notAvailEMCount = data)
    },
    chart: occupancyChart,
  })

  override start(): void {
    this.unasked(this.unitDetailsChart())
  }
}
