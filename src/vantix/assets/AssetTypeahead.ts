import { containsList, parseListReply, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { getAssetLabel, type AssetDisplay } from '../records/asset'

/** The assets that the service finds for what is being typed. */
export class AssetTypeahead<T extends AssetDisplay> extends Controller {
  text = ''
  private found: T[] = []

  constructor(private readonly find: (text: string) => Promise<ApiReply<T[]>>) {
    super()
  }

  get choices() {
    return this.found.map((asset) => ({ value: asset.uuid, label: getAssetLabel(asset), asset }))
  }

  type(text: string): void {
    this.text = text
    this.cancelPending('search')
    if (text.trim()) this.runLater('search', 300, this.search)
    else this.found = []
  }

  private async search(): Promise<void> {
    const reply = await this.acceptedReply('search', this.find(this.text.trim()), { isAccepted: containsList })
    if (reply) this.found = parseListReply<T>(reply).rows
  }
}
