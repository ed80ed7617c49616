import { isSuccess } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { ask } from '@/common/ui/dialogs/ask'
import { ItemService } from '../api/ItemService'
import type { Item } from '../records/item'

export class DeleteItemController extends Controller {
  /** Asks, and answers whether the item is gone. One that has transactions stays. */
  async deleteItem(item: Item): Promise<boolean> {
    const count = await this.read('count', ItemService.getItemNodeCount({ item_uuid: item.uuid }), {
      accepted: isSuccess,
    })
    if (!count) return false

    const heading = LANG.DELETE_ITEM
    const named = (text: string) => fill(text, { name: item.Name })
    if (count.data?.length) {
      const lines = [named(LANG.CAN_NOT_BE_DELETED), named(LANG.HAS_TRANSACTIONS)]
      await ask({ heading, lines, ok: LANG.CLOSE, cancel: false })
      return false
    }
    const lines = [named(LANG.WILL_BE_DELETED_PERMANENTLY), LANG.CHANGES_CANT_BE_RESTORED]
    const save = () => this.send(`delete ${item.uuid}`, () => ItemService.deleteItem(item))
    return Boolean(await ask({ heading, lines, ok: LANG.DELETE, cancel: LANG.CLOSE, danger: true, save }))
  }
}
