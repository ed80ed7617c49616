import { AmmoniaWidgets } from './AmmoniaWidgets'
import { AssetWidgets } from './AssetWidgets'
import { BillingWidgets } from './BillingWidgets'
import { BreakdownWidgets } from './BreakdownWidgets'
import { ChosenPeriod } from './ChosenPeriod'
import { CollectionWidgets } from './CollectionWidgets'
import { ComplaintWidgets } from './ComplaintWidgets'
import { ConfiguredWidgets } from './ConfiguredWidgets'
import { ConsumptionWidgets } from './ConsumptionWidgets'
import { ContractWidgets } from './ContractWidgets'
import { ItemTransactions } from './ItemTransactions'
import { LookUps } from './LookUps'
import { PerformanceWidgets } from './PerformanceWidgets'
import { ProcurementWidgets } from './ProcurementWidgets'
import { SampleCharts } from './SampleCharts'
import { SelfEntryLinks } from './SelfEntryLinks'
import { StockWidgets } from './StockWidgets'
import { SurveyWidgets } from './SurveyWidgets'
import { UnitWidgets } from './UnitWidgets'
import { UpkeepWidgets } from './UpkeepWidgets'
import { VisitWidgets } from './VisitWidgets'
import type { WidgetHost } from './WidgetHost'
import type { Widgets } from './Widgets'
import { WorkOrderStatus } from './WorkOrderStatus'
import { WorkOrderSummary } from './WorkOrderSummary'

const BY_PRESS = new Set([
  ...['createLink', 'createLinkPop', 'updateLink', 'updateLinkPop', 'deleteLink'],
  ...['saveSetting', 'saveSettingAssetFields', 'saveSettingPatrolDash', 'saveEquipmentStatusChartSettings'],
  ...['openAssetData', 'openWorkOrders', 'dispWorkOrder', 'openBreakDowns', 'kpiAssetBreakdown7GetData'],
  ...['woExport', 'kpiAssetBreakdown6Export', 'invItemDistributionItemListExport', 'exportSurvey', 'vmsReportPop'],
])

/** What stores, asks, or opens a dialog or a window. A component cannot do so by being drawn. */
export const needsPress = (name: string, [view]: readonly unknown[]) => BY_PRESS.has(name) || view === 'export'

/** All that markup is offered under its plain names. No two may share one; a test sees to that. */
export const FAMILIES: (new (host: WidgetHost) => Widgets)[] = [
  AmmoniaWidgets,
  AssetWidgets,
  BillingWidgets,
  BreakdownWidgets,
  ChosenPeriod,
  CollectionWidgets,
  ComplaintWidgets,
  ConfiguredWidgets,
  ConsumptionWidgets,
  ContractWidgets,
  ItemTransactions,
  LookUps,
  PerformanceWidgets,
  ProcurementWidgets,
  SampleCharts,
  SelfEntryLinks,
  StockWidgets,
  SurveyWidgets,
  UnitWidgets,
  UpkeepWidgets,
  VisitWidgets,
  WorkOrderStatus,
  WorkOrderSummary,
]
