import { markRaw } from 'vue'
import { containsList, parseListReply } from '@/common/http/reply'
import { AssetsService } from '@/vantix/api/AssetsService'
import type { PerRow } from '@/vantix/qr/labelLayouts'
import { PrintList } from '@/vantix/qr/PrintList'
import type { AssetSummary } from '@/vantix/records/asset'

/** The largest number of labels in a row that leaves room for a name on each label. */
const MAX_PER_ROW_WITH_NAMES = 8

export class AssetLabelsController extends PrintList<AssetSummary> {
  hidesNames = false
  hidesLocation = false
  categoryUuid?: string
  chosenPerRow: PerRow = 4

  get perRow(): PerRow {
    return this.isPerRowAllowed(this.chosenPerRow) ? this.chosenPerRow : MAX_PER_ROW_WITH_NAMES
  }

  isPerRowAllowed(perRow: PerRow): boolean {
    return this.hidesNames || perRow <= MAX_PER_ROW_WITH_NAMES
  }

  searchAssets(name: string) {
    return AssetsService.getAllDisplayAssets({ name })
  }

  async selectAllOfCategory(): Promise<void> {
    const request = AssetsService.getAllDisplayAssets({ category_uuid: this.categoryUuid })
    const reply = await this.getAcceptedReply('all', request, { isAccepted: containsList })
    if (reply) this.recordsToPrint = parseListReply<AssetSummary>(reply).rows.map(markRaw)
  }
}
