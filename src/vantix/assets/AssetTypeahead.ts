import { isList, rowsOf, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { assetLabel, type AssetDisplay } from '../records/asset'

/** The assets that the service finds for what is being typed. */
export class AssetTypeahead<T extends AssetDisplay> extends Controller {
  text = ''
  private found: T[] = []

  constructor(private readonly find: (text: string) => Promise<ApiReply<T[]>>) {
    super()
  }

  get choices() {
    return this.found.map((asset) => ({ value: asset.uuid, label: assetLabel(asset), asset }))
  }

  type(text: string): void {
    this.text = text
    this.forget('search')
    if (text.trim()) this.later('search', 300, this.search)
    else this.found = []
  }

  private async search(): Promise<void> {
    const reply = await this.read('search', this.find(this.text.trim()), { accepted: isList })
    if (reply) this.found = rowsOf<T>(reply).rows
  }
}
