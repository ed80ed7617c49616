import { DataService } from '@/common/http/DataService'
import { getReplyMessage } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { AdminScreen } from '@/admin/shell/AdminScreen'
import { remarkCategories } from './remarkCategories'

/** Manages only the categories of remarks. `RemarksOfUnitController` manages the remarks. */
export class UnitRemarkController extends AdminScreen {
  override start(): void {
    this.getUnitRemarksCategory()
  }

  getUnitRemarksCategory(): void {
    void remarkCategories.reload()
  }

  async addUnitRemarksCategory(): Promise<void> {
    await openPrompt({
      heading: LANG.ADD_CATEGORY,
      fields: { name: { type: 'text', label: LANG.CATEGORY_NAME, required: LANG.PLEASE_ENTER_CATEGORY_NAME } },
      okLabel: LANG.SAVE,
      onSave: this.saveCategory,
    })
  }

  private async saveCategory(categoryForm: { name: string }): Promise<boolean> {
    if (!validateForm([[!categoryForm.name, LANG.PLEASE_ENTER_CATEGORY_NAME, 'name']])) return false
    const sendCategory = () => DataService.postRequest('addremarkscategory', categoryForm)
    if (
      !(await this.sendWrite('save', sendCategory, {
        failureText: (reply) => getReplyMessage(reply) ?? LANG.PLEASE_TRY_AGAIN,
      }))
    )
      return false
    void remarkCategories.reload()
    return true
  }
}
