import { containsList, parseListReply, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { getAssetLabel, type AssetSummary } from '../records/asset'

export class AssetTypeahead<T extends AssetSummary> extends Controller {
  text = ''
  private matchingAssets: T[] = []

  constructor(private readonly searchAssets: (text: string) => Promise<ApiReply<T[]>>) {
    super()
  }

  get choices() {
    return this.matchingAssets.map((asset) => ({ value: asset.uuid, label: getAssetLabel(asset), asset }))
  }

  setTextAndSearch(text: string): void {
    this.text = text
    this.cancelReadsAndTimers('search')
    if (text.trim()) this.runLater('search', 300, this.loadMatchingAssets)
    else this.matchingAssets = []
  }

  private async loadMatchingAssets(): Promise<void> {
    const reply = await this.getAcceptedReply('search', this.searchAssets(this.text.trim()), {
      isAccepted: containsList,
    })
    if (reply) this.matchingAssets = parseListReply<T>(reply).rows
  }
}
