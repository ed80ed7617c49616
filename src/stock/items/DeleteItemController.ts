import { isSuccess } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { ItemService } from '../api/ItemService'
import type { Item } from '../records/item'

export class DeleteItemController extends Controller {
  /** Asks, and answers whether the item is gone. One that has transactions stays. */
  async deleteItem(item: Item): Promise<boolean> {
    const count = await this.acceptedReply('count', ItemService.getItemNodeCount({ item_uuid: item.uuid }), {
      isAccepted: isSuccess,
    })
    if (!count) return false

    const heading = LANG.DELETE_ITEM
    const named = (text: string) => fill(text, { name: item.Name })
    if (count.data?.length) {
      const lines = [named(LANG.CAN_NOT_BE_DELETED), named(LANG.HAS_TRANSACTIONS)]
      await askQuestion({ heading, lines, okLabel: LANG.CLOSE, cancelLabel: false })
      return false
    }
    const lines = [named(LANG.WILL_BE_DELETED_PERMANENTLY), LANG.CHANGES_CANT_BE_RESTORED]
    const save = () => this.sendWrite(`delete ${item.uuid}`, () => ItemService.deleteItem(item))
    return Boolean(
      await askQuestion({
        heading,
        lines,
        okLabel: LANG.DELETE,
        cancelLabel: LANG.CLOSE,
        isDangerous: true,
        onSave: save,
      }),
    )
  }
}
