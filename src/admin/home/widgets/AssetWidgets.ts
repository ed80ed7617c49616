import { VantixService } from '@/admin/services/VantixService'
import type { ApiReply } from '@/common/http/reply'
import { ago, type Count } from './periods'
import type { WidgetHost } from './WidgetHost'
import { Widgets } from './Widgets'

/** Sets how many months one of the breakdown widgets looks back, and runs it again. */
const settingMonths = (host: WidgetHost, widget: 2 | 3 | 4 | 5) => (months: Count) => {
  host._component_data[`asset_kpi${widget}`].month_before = months
  return host.run(`kpiAssetBreakdown${widget}`)
}

/** The condition of the site's equipment. */
export class AssetWidgets extends Widgets {
  assetHealth: { duration?: Count; critical?: number; normal?: number; healthy?: number } = {}
  mtbf: { duration?: Count } = {}
  vantixMTBF?: object

  readonly kpiAssetBreakdown2SetMonthAndCall = settingMonths(this.host, 2)
  readonly kpiAssetBreakdown3SetMonthAndCall = settingMonths(this.host, 3)
  readonly kpiAssetBreakdown4SetMonthAndCall = settingMonths(this.host, 4)
  readonly kpiAssetBreakdown5SetMonthAndCall = settingMonths(this.host, 5)

  /** The mean time between failures. */
  readonly vantixMTBFKpi = this.widget({
    id: 'vantixMTBF',
    period: (months: Count) => ago((this.mtbf.duration = months)),
    request: VantixService.getMTBF,
    rows: ({ data }: ApiReply<object[]>) => (this.vantixMTBF = data?.[0]),
  })

  assetHealthKpi(months: Count): Promise<void> {
    this.assetHealth.duration = months
    return this.host.run('getAssetHealth', ago(months))
  }
}
