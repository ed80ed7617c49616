import { today } from '@/common/format/dates'
import type { Period } from './periods'
import type { Index, WidgetHost } from './WidgetHost'
import { Widgets } from './Widgets'

/** Stores a component's working settings in the dashboard, and then runs its widget again. */
const savingFor = (host: WidgetHost, widget: string) => async (index: Index) => {
  if (await host.home.dashboards.saveSetup(index, host.dash_setup[index])) await host.run(widget, index)
}

/** The components of which each placed copy has settings of its own. */
export class ConfiguredWidgets extends Widgets {
  kpiAssetBreakdown6Date: Period = { startDate: today(), endDate: today() }
  workorder_status_loading = true

  readonly saveSettingAssetFields = savingFor(this.host, 'dash_func_assetFields')
  readonly saveSettingPatrolDash = savingFor(this.host, 'dash_func_vmsPatrol')
}
