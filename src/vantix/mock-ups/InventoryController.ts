import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { containsText } from '@/common/ui/lists/containsText'

/** A mock-up of an inventory list with two samples. New entries are lost when the screen is closed. */
export class InventoryController extends Controller {
  search = ''
  cardView = true
  private entries = [
    { name: 'LED tube 20 W', status: 'In stock' },
    { name: 'V-belt B52', status: 'On order' },
  ]

  get rows() {
    return this.entries.filter((entry) => containsText(entry, this.search))
  }

  async addInventory(): Promise<void> {
    const entry = await openPrompt({
      heading: LANG.ADDING_INVENTORY,
      fields: {
        name: { type: 'text', label: LANG.NAME, required: true },
        status: { type: 'text', label: LANG.STATUS },
      },
      okLabel: LANG.ADD,
    })
    if (entry) this.entries.unshift(entry)
  }
}
