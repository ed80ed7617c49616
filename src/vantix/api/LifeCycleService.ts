import type { ApiReply } from '@/common/http/reply'
import { request } from '@/common/http/request'
import type { LifeCycle, WorkAnalysis } from '@/vantix/records/asset'
import type { Change } from '@/vantix/records/node'
import { deleteCall, get, maintenanceService, post, put, row } from './maintenanceService'

type OfAsset = { asset_uuid: string }

export const LifeCycleService = maintenanceService({
  get: get<LifeCycle[], OfAsset>('v3/asset/lifecycle'),
  create: post<LifeCycle, Omit<LifeCycle, 'uuid'>>('v3/asset/lifecycle', 'created_by'),
  update: put<LifeCycle, Change<LifeCycle>>('v3/asset/lifecycle'),
  /** An update that nobody asked for. */
  refresh: row<Change<LifeCycle>, Promise<ApiReply<LifeCycle>>>('v3/asset/lifecycle', [], (address, body) =>
    request('PUT', address, { body, isAutomatic: true }),
  ),
  delete: deleteCall<unknown, LifeCycle>('v3/asset/lifecycle'),
  assetWoSummary: get<WorkAnalysis[], OfAsset>('v3/asset/lifecycle/wosummary', 'site_id'),
})
