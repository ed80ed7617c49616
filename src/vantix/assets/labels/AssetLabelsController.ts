import { markRaw } from 'vue'
import { containsList, parseListReply } from '@/common/http/reply'
import { AssetsService } from '@/vantix/api/AssetsService'
import type { PerRow } from '@/vantix/qr/labelLayouts'
import { PrintList } from '@/vantix/qr/PrintList'
import type { AssetDisplay } from '@/vantix/records/asset'

/** Smaller labels have no room for a name. */
const MOST_WITH_NAMES = 8

export class AssetLabelsController extends PrintList<AssetDisplay> {
  masked = false
  hidesLocation = false
  category?: string
  wantedPerRow: PerRow = 4

  get perRow(): PerRow {
    return this.allows(this.wantedPerRow) ? this.wantedPerRow : MOST_WITH_NAMES
  }

  allows(perRow: PerRow): boolean {
    return this.masked || perRow <= MOST_WITH_NAMES
  }

  find(name: string) {
    return AssetsService.getAllDisplayAssets({ name })
  }

  async takeCategory(): Promise<void> {
    const all = AssetsService.getAllDisplayAssets({ category_uuid: this.category })
    const reply = await this.acceptedReply('all', all, { isAccepted: containsList })
    if (reply) this.printList = parseListReply<AssetDisplay>(reply).rows.map(markRaw)
  }
}
