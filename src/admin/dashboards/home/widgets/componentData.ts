import type { Row } from './listDialog'
import type { Count } from './periods'
import type { StatusGroup, StatusResult } from './statusResult'

/** A widget adds its figures to its entry. */
interface Window {
  month_before: Count
  [figure: string]: unknown
}

/** `_component_data`: one record in which several families keep an entry a widget. */
export interface ComponentData {
  /** The statuses of work orders by group. */
  constants: Record<'closedStatus' | 'openStatus' | 'holdStatus', (string | null)[]>
  asset_kpi1: Record<string, unknown>
  asset_kpi2: Window & { breakdown_morethan: Count; total_asset?: number; total_asset_data?: Row[] }
  asset_kpi3: Window
  asset_kpi4: Window
  asset_kpi5: Window
  asset_kpi6?: StatusResult
  /** The plan whose dues are shown by their age. */
  bill_kpi_billType?: Count | { id: Count }
}

export const firstComponentData = (): ComponentData => ({
  constants: {
    closedStatus: ['CANCELLED', 'COMPLETED'],
    openStatus: [null, '', 'OPEN', 'REOPEN', 'STARTED'],
    holdStatus: ['HOLD'],
  },
  asset_kpi1: {},
  asset_kpi2: { breakdown_morethan: 2, month_before: 3 },
  asset_kpi3: { month_before: 3 },
  asset_kpi4: { month_before: 3 },
  asset_kpi5: { month_before: 3 },
})

/** A status that is neither closed nor open counts as on hold. */
export function groupOf({ constants }: ComponentData, status: string | null = null): StatusGroup {
  if (constants.closedStatus.includes(status)) return 'close'
  return constants.openStatus.includes(status) ? 'open' : 'hold'
}
