import { parseJsonObject } from '@/common/format/parseJson'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { toast } from '@/common/toast'
import type { DataPoint } from '@/vantix/api/PPMIotService'
import { openWorkOrderPage } from '@/vantix/work-orders/pageLinks'

const ORIGIN_TEXTS: [sources: string[], text: string][] = [
  [['M', 'Manual'], LANG.MANUAL_ENTRY],
  [['-', '0', 'System'], LANG.SYSTEM_ENTRY],
  [['S', 'Sensor'], LANG.SENSOR_ENTRY],
]

export function showDataPointSource({ tp, rm }: DataPoint): void {
  const formula = parseJsonObject<{ formula?: string }>(rm)?.formula
  if (formula) toast('success', insertValues(LANG.FORMULA_IS, { formula }))

  const source = String(tp)
  if (/^wo-/i.test(source)) {
    toast('success', insertValues(LANG.OPENING_NAMED, { name: source }))
    return openWorkOrderPage({ 'Sequence No': source })
  }
  toast('success', ORIGIN_TEXTS.find(([sources]) => sources.includes(source))?.[1] ?? `${LANG.SYSTEM_ENTRY}!`)
}
