import { DataService } from '@/common/http/DataService'
import { messageOf } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { ask } from '@/common/ui/dialogs/ask'
import { passes } from '@/common/ui/inputs/checks'
import { Screen } from '@/admin/shell/Screen'
import { remarkCategories } from './remarkCategories'

/** The categories under which remarks on units are kept. */
export class UnitRemarkController extends Screen {
  override start(): void {
    this.getUnitRemarksCategory()
  }

  getUnitRemarksCategory(): void {
    void remarkCategories.reload()
  }

  async addUnitRemarksCategory(): Promise<void> {
    await ask({
      heading: LANG.ADD_CATEGORY,
      fields: { name: { type: 'text', label: LANG.CATEGORY_NAME, needed: LANG.PLEASE_ENTER_CATEGORY_NAME } },
      ok: LANG.SAVE,
      save: this.save,
    })
  }

  private async save(categoryForm: { name: string }): Promise<boolean> {
    if (!passes([[!categoryForm.name, LANG.PLEASE_ENTER_CATEGORY_NAME, 'name']])) return false
    const add = () => DataService.postRequest('addremarkscategory', categoryForm)
    if (!(await this.send('save', add, { failure: (reply) => messageOf(reply) ?? LANG.PLEASE_TRY_AGAIN }))) return false
    this.getUnitRemarksCategory()
    return true
  }
}
