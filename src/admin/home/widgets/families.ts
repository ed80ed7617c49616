import { AssetWidgets } from './AssetWidgets'
import { BillingWidgets } from './BillingWidgets'
import { ConfiguredWidgets } from './ConfiguredWidgets'
import { LookUps } from './LookUps'
import { PerformanceWidgets } from './PerformanceWidgets'
import { SampleCharts } from './SampleCharts'
import { StockWidgets } from './StockWidgets'
import type { WidgetHost } from './WidgetHost'
import type { Widgets } from './Widgets'
import { WorkOrderSummary } from './WorkOrderSummary'

/** All that markup is offered under its plain names. No two may share one; a test sees to that. */
export const FAMILIES: (new (host: WidgetHost) => Widgets)[] = [
  AssetWidgets,
  BillingWidgets,
  ConfiguredWidgets,
  LookUps,
  PerformanceWidgets,
  SampleCharts,
  StockWidgets,
  WorkOrderSummary,
]
