import type { ApiReply } from '@/common/http/reply'
import { request } from '@/common/http/request'
import type { LifeCycle, WorkAnalysis } from '@/vantix/records/asset'
import type { Change } from '@/vantix/records/node'
import { deleteCall, get, createMaintenanceService, post, put, defineRequest } from './createService'

type AssetRef = { asset_uuid: string }

export const LifeCycleService = createMaintenanceService({
  get: get<LifeCycle[], AssetRef>('v3/asset/lifecycle'),
  create: post<LifeCycle, Omit<LifeCycle, 'uuid'>>('v3/asset/lifecycle', 'created_by'),
  update: put<LifeCycle, Change<LifeCycle>>('v3/asset/lifecycle'),
  /** Saves an update that the person didn't start. The person sees a message only if the update fails. */
  refresh: defineRequest<Change<LifeCycle>, Promise<ApiReply<LifeCycle>>>('v3/asset/lifecycle', [], (address, body) =>
    request('PUT', address, { body, isAutomatic: true }),
  ),
  delete: deleteCall<unknown, LifeCycle>('v3/asset/lifecycle'),
  assetWoSummary: get<WorkAnalysis[], AssetRef>('v3/asset/lifecycle/wosummary', 'site_id'),
})
