import type { Count } from './periods'

/** A widget adds its figures to its entry. */
interface Window {
  month_before: Count
  [figure: string]: unknown
}

/** `_component_data`: one record in which several families keep an entry a widget. */
export interface ComponentData {
  /** The statuses of work orders by group. */
  constants: Record<'closedStatus' | 'openStatus' | 'holdStatus', (string | null)[]>
  asset_kpi2: Window & { breakdown_morethan: Count }
  asset_kpi3: Window
  asset_kpi4: Window
  asset_kpi5: Window
}

export const firstComponentData = (): ComponentData => ({
  constants: {
    closedStatus: ['CANCELLED', 'COMPLETED'],
    openStatus: [null, '', 'OPEN', 'REOPEN', 'STARTED'],
    holdStatus: ['HOLD'],
  },
  asset_kpi2: { breakdown_morethan: 2, month_before: 3 },
  asset_kpi3: { month_before: 3 },
  asset_kpi4: { month_before: 3 },
  asset_kpi5: { month_before: 3 },
})
