import { CONSTANTS } from '@/common/constants'
import { DataService } from '@/common/http/DataService'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { validateForm } from '@/common/ui/inputs/checks'
import { validateContact, type Contact } from '../roles/contactFields'
import { createSendOptionsForWarnings } from '../roles/warningOptions'
import { roleGroups } from '../roles/roleGroups'
import { askBeforeDiscardingInput } from '@/admin/blocks/askBeforeDiscardingInput'
import { AdminScreen } from '@/admin/shell/AdminScreen'

export interface NewAdmin extends Contact {
  society_id?: number
  group_id?: number
}

const REQUIRED_FIELDS = ['society_id', 'group_id', 'name', 'phone_no'] as const

/** Adds an administrator to any society, not only to the current one. */
export class AddAdminController extends AdminScreen {
  newUser: NewAdmin = {}
  readonly societies = this.addController(
    new LoadedRecord(() => DataService.getRequest('getAllSocieties'), getRowsIfList<{ id: number; name: string }>),
  )

  override start(): void {
    this.onEnd(askBeforeDiscardingInput(() => this.newUser, this.clearForm))
    void this.societies.load()
    void roleGroups.reload()
  }

  async registerAdmin(): Promise<void> {
    const form = this.newUser
    if (
      !validateForm(REQUIRED_FIELDS.map((name) => [!form[name], CONSTANTS.MSG_INPUT_INVALID, name])) ||
      !validateContact(form)
    )
      return
    if (
      await this.sendWrite('save', () => DataService.postRequest('registerAdmin', form), createSendOptionsForWarnings())
    )
      this.clearForm()
  }

  private clearForm(): void {
    this.newUser = {}
  }
}
