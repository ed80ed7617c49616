import { isSuccess } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { ItemService } from '../api/ItemService'
import type { Item } from '../records/item'

export class DeleteItemController extends Controller {
  /** Asks the person, and returns whether the item was deleted. Items with transactions can't be deleted. */
  async deleteItem(item: Item): Promise<boolean> {
    const transactions = await this.getAcceptedReply('count', ItemService.getItemNodeCount({ item_uuid: item.uuid }), {
      isAccepted: isSuccess,
    })
    if (!transactions) return false

    const heading = LANG.DELETE_ITEM
    const fillItemName = (text: string) => insertValues(text, { name: item.Name })
    if (transactions.data?.length) {
      const lines = [fillItemName(LANG.CAN_NOT_BE_DELETED), fillItemName(LANG.HAS_TRANSACTIONS)]
      await openPrompt({ heading, lines, okLabel: LANG.CLOSE, cancelLabel: false })
      return false
    }
    const lines = [fillItemName(LANG.WILL_BE_DELETED_PERMANENTLY), LANG.CHANGES_CANT_BE_RESTORED]
    const save = () => this.sendWrite(`delete ${item.uuid}`, () => ItemService.deleteItem(item))
    return Boolean(
      await openPrompt({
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
