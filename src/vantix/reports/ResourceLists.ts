import { parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import type { Choice } from '@/common/ui/inputs/fields'
import { AssetsService } from '../api/AssetsService'
import { CategoryService } from '../api/CategoryService'
import { ComplaintService } from '../api/ComplaintService'
import { VMSService } from '../api/VMSService'
import { onlyAssetLogs } from '../frame/display'
import { loadLocations } from '../frame/loadSite'
import { site } from '../frame/siteCaches'
import type { AssetDisplay } from '../records/asset'

type Row = { _ID?: number; id?: number; Name?: string; name?: string; n?: string }

const REQUESTS = {
  asset_categories: () => CategoryService.getCategories(),
  complaint_categories: () => ComplaintService.getCategories(),
  staff_categories: () => VMSService.getStaffCategories({ all: 1 }),
  /** The phone build keeps no list of assets. */
  assets: async () => site.ASSETS_DISP ?? AssetsService.getAllAssetBySiteForDisplay(),
}

export type ResourceKind = keyof typeof REQUESTS | 'logging_assets' | 'items' | 'pm_categories' | 'locations'

/** The records that the components of a report can be about. */
export class ResourceLists extends Controller {
  private readonly lists: Record<string, Row[]> = {}

  override start(): void {
    if (!site.locations) void loadLocations()
    for (const [kind, request] of Object.entries(REQUESTS)) void this.load(kind, request())
  }

  choicesOf(kind = ''): Choice[] {
    const lists: Record<string, Row[] | undefined> = {
      ...this.lists,
      logging_assets: onlyAssetLogs(this.lists.assets as AssetDisplay[]),
      items: site.ITEMS_DISP,
      pm_categories: site.ppmCategory,
      locations: site.locations,
    }
    return (lists[kind] ?? []).map(({ _ID, id, Name, name, n }) => ({
      value: (_ID ?? id)!,
      label: Name ?? name ?? n ?? '',
    }))
  }

  private async load(kind: string, request: Promise<unknown>): Promise<void> {
    this.lists[kind] = parseListReply<Row>(await this.acceptedReply(kind, request)).rows
  }
}
