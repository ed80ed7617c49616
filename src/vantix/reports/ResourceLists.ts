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
import type { AssetSummary } from '../records/asset'

type ResourceRow = { _ID?: number; id?: number; Name?: string; name?: string; n?: string }

const LIST_REQUESTS = {
  asset_categories: () => CategoryService.getCategories(),
  complaint_categories: () => ComplaintService.getCategories(),
  staff_categories: () => VMSService.getStaffCategories({ all: 1 }),
  /** The phone app doesn't cache the list of assets, so it is requested. */
  assets: async () => site.ASSETS_DISP ?? AssetsService.getAllAssetBySiteForDisplay(),
}

export type ResourceKind = keyof typeof LIST_REQUESTS | 'logging_assets' | 'items' | 'pm_categories' | 'locations'

/** Loads the records that can be chosen in the components of a report. */
export class ResourceLists extends Controller {
  private readonly loadedLists: Record<string, ResourceRow[]> = {}

  override start(): void {
    if (!site.locations) void loadLocations()
    for (const [kind, request] of Object.entries(LIST_REQUESTS)) void this.loadList(kind, request())
  }

  getChoices(kind = ''): Choice[] {
    const lists: Record<string, ResourceRow[] | undefined> = {
      ...this.loadedLists,
      logging_assets: onlyAssetLogs(this.loadedLists.assets as AssetSummary[]),
      items: site.ITEMS_DISP,
      pm_categories: site.ppmCategory,
      locations: site.locations,
    }
    return (lists[kind] ?? []).map(({ _ID, id, Name, name, n }) => ({
      value: (_ID ?? id)!,
      label: Name ?? name ?? n ?? '',
    }))
  }

  private async loadList(kind: string, request: Promise<unknown>): Promise<void> {
    this.loadedLists[kind] = parseListReply<ResourceRow>(await this.getAcceptedReply(kind, request)).rows
  }
}
