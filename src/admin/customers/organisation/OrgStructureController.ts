import { parseJsonList } from '@/common/format/parseJson'
import { arrayToJson } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { appCache } from '@/common/society/appCache'
import type { Names } from '@/common/society/globalCons'
import { AdminScreen } from '@/admin/shell/AdminScreen'

export interface StaffPosition {
  name: string
  designation_name?: string | null
  staff_type?: number | string | null
  phone_no?: string | null
  /** The people who report to this person. */
  children?: StaffPosition[] | null
}

/** Rejects a node that contains any list other than `children`, because the chart would not show that list. */
function isStaffPosition(node: unknown): node is StaffPosition {
  if (!node || typeof node !== 'object' || !('name' in node)) return false
  return Object.entries(node).every(([key, value]) =>
    key === 'children' ? parseJsonList(value).every(isStaffPosition) : !Array.isArray(value),
  )
}

export class OrgStructureController extends AdminScreen {
  stfType: Names = {}
  readonly hierarchy = this.addController(
    new LoadedRecord(
      () => DataService.getRequest<ApiReply>('getStaffHierarchy'),
      (reply): unknown => (reply.status ? (reply.data ?? []) : reply),
    ),
  )

  /**
   * The people at the top of the hierarchy. Undefined if the reply has an unknown format. Then the screen shows the raw
   * data.
   */
  get topPositions(): StaffPosition[] | undefined {
    const { value } = this.hierarchy
    const nodes = getRowsIfList(value) ?? [value]
    return nodes.every(isStaffPosition) ? nodes : undefined
  }

  override start(): void {
    void this.hierarchy.load()
    void this.loadStaffTypes()
  }

  private async loadStaffTypes(): Promise<void> {
    const requestTypes = () =>
      DataService.getRequest('getStaffTypeList').then(getRowsOrThrow<{ id: number; name: string }>)
    const typesRequest = ignoreFailure(appCache.loadOnce('stafftype', requestTypes))
    const typeNamesById = arrayToJson((await this.getResultIfLatest('types', typesRequest)) ?? [])
    this.stfType = typeNamesById
  }
}
