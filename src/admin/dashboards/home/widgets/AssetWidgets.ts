import { VantixService } from '@/admin/services/VantixService'
import { parseAmount, type Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { shares } from './charts'
import { BLUE, GREEN, RED } from './figures'
import { ago, type Count } from './periods'
import { Widgets } from './Widgets'

function healthOf(assets: { breakdown: Amount }[]) {
  const critical = assets.filter(({ breakdown }) => parseAmount(breakdown) >= 3).length
  const healthy = assets.filter(({ breakdown }) => !parseAmount(breakdown)).length
  return { critical, normal: assets.length - critical - healthy, healthy }
}

/** The condition of the site's equipment. */
export class AssetWidgets extends Widgets {
  assetHealth: { duration?: Count; critical?: number; normal?: number; healthy?: number } = {}
  mtbf: { duration?: Count } = {}
  vantixMTBF?: object

  /** The mean time between failures. */
  readonly vantixMTBFKpi = this.widget({
    id: 'vantixMTBF',
    period: (months: Count) => ago((this.mtbf.duration = months)),
    request: VantixService.getMTBF,
    rows: ({ data }: ApiReply<object[]>) => (this.vantixMTBF = data?.[0]),
  })

  readonly getAssetHealth = this.widget({
    id: 'assetHealth',
    period: (from: string) => {
      Object.assign(this.assetHealth, healthOf([]))
      return from
    },
    request: VantixService.getAssetHealth,
    rows: ({ data = [] }: ApiReply) => Object.assign(this.assetHealth, healthOf(getRowsOrThrow(data))),
    chart: ({ critical, normal, healthy }) =>
      shares({
        kind: 'doughnut',
        slices: [
          { label: LANG.CRITICAL, value: critical, colour: RED },
          { label: LANG.NORMAL, value: normal, colour: BLUE },
          { label: LANG.HEALTHY, value: healthy, colour: GREEN },
        ],
      }),
  })

  assetHealthKpi(months: Count): Promise<void> {
    return this.getAssetHealth(ago((this.assetHealth.duration = months)))
  }
}
