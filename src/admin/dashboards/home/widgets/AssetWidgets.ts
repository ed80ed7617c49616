import { VantixService } from '@/admin/services/VantixService'
import { parseAmount, type Amount } from '@/common/format/money'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { createPieChart } from './charts'
import { BLUE, GREEN, RED } from './chartHelpers'
import { getDateBefore, type NumberOrText } from './periods'
import { Widgets } from './Widgets'

function countByHealth(assets: { breakdown: Amount }[]) {
  const critical = assets.filter(({ breakdown }) => parseAmount(breakdown) >= 3).length
  const healthy = assets.filter(({ breakdown }) => !parseAmount(breakdown)).length
  return { critical, normal: assets.length - critical - healthy, healthy }
}

export class AssetWidgets extends Widgets {
  assetHealth: { duration?: NumberOrText; critical?: number; normal?: number; healthy?: number } = {}
  mtbf: { duration?: NumberOrText } = {}
  vantixMTBF?: object

  /** The mean time between failures. */
  readonly vantixMTBFKpi = this.createWidget({
    chartId: 'vantixMTBF',
    prepare: (months: NumberOrText) => getDateBefore((this.mtbf.duration = months)),
    request: VantixService.getMTBF,
    handleReply: ({ data }: ApiReply<object[]>) => (this.vantixMTBF = data?.[0]),
  })

  readonly getAssetHealth = this.createWidget({
    chartId: 'assetHealth',
    prepare: (from: string) => {
      Object.assign(this.assetHealth, countByHealth([]))
      return from
    },
    request: VantixService.getAssetHealth,
    handleReply: ({ data = [] }: ApiReply) => Object.assign(this.assetHealth, countByHealth(getRowsOrThrow(data))),
    createChart: ({ critical, normal, healthy }) =>
      createPieChart({
        kind: 'doughnut',
        slices: [
          { label: LANG.CRITICAL, value: critical, colour: RED },
          { label: LANG.NORMAL, value: normal, colour: BLUE },
          { label: LANG.HEALTHY, value: healthy, colour: GREEN },
        ],
      }),
  })

  assetHealthKpi(months: NumberOrText): Promise<void> {
    return this.getAssetHealth(getDateBefore((this.assetHealth.duration = months)))
  }
}
