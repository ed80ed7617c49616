import type { Paging } from '@/vantix/records/node'
import { get, createMaintenanceService } from '../createService'

type Count = number | string

export interface TaskSummary {
  today?: Partial<Record<'TOTAL' | 'OPEN' | 'DONE' | 'PENDING', Count>>
  all?: Partial<Record<'TOTAL' | 'ASSIGNED' | 'OPEN' | 'PENDING' | 'DONE' | 'PLANNED' | 'UNPLANNED', Count>>
  /** The number of contracts that end in each period. */
  forecast_amc?: Record<string, Count>
  /** The number of assets whose useful life ends in each period. */
  forecast_exp?: Record<string, Count>
}

export interface Days {
  start_date: string
  end_date: string
}

export const DashboardService = createMaintenanceService({
  getSummary: get<TaskSummary>('v1/society/{site}/dashboard'),
  getAssetStatus: get<unknown[], Days>('v1/society/{site}/getassetdailystatusbydate'),
  getAssetReadings: get<unknown[], { get_all: 1; asset_id: number } | void>('v1/society/{site}/assetreadings'),
  getTasks: get<unknown[], Days & Paging>('v1/society/{site}/tasksbetweendates'),
})
