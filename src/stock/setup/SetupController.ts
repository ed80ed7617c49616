import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { toast } from '@/common/toast'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { storedOwnSocietySite } from '@/vantix/api/AuthService'
import { ItemService } from '../api/ItemService'
import { storedWarehouse } from '../lookups/warehouses'

export const RESET_TEXTS = {
  sequences: { heading: LANG.RESET_SEQUENCES, text: LANG.RESET_SEQUENCES_HINT },
  all: { heading: LANG.RESET_INVENTORY, text: LANG.RESET_INVENTORY_HINT },
}

type ResetType = keyof typeof RESET_TEXTS

export class SetupController extends Controller {
  async resetInventoryConfirm(type: ResetType): Promise<void> {
    const { heading, text } = RESET_TEXTS[type]
    const lines = [text, LANG.CHANGES_CANT_BE_RESTORED]
    await openPrompt({
      heading,
      lines,
      okLabel: LANG.RESET,
      isDangerous: true,
      onSave: () => this.resetInventory(type),
    })
  }

  private async resetInventory(type: ResetType): Promise<boolean> {
    if (!(await this.sendWrite('reset', () => ItemService.resetInventory({ [type]: true })))) return false
    storedOwnSocietySite.remove()
    storedWarehouse.remove()
    toast('warning', LANG.REDIRECTING_TO_HOME)
    // `runLater` would stop if the person opened another screen, but the page must be reloaded in any case.
    setTimeout(() => location.reload(), 1000)
    return true
  }
}
