import { CONSTANTS } from '@/common/constants'
import { DataService } from '@/common/http/DataService'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { validateForm } from '@/common/ui/inputs/checks'
import { isValidContact, type Contact } from '../roles/contactFields'
import { mayWarn } from '../roles/replies'
import { roleGroups } from '../roles/roleGroups'
import { askBeforeLeavingFilled } from '@/admin/blocks/askOnceFilled'
import { AdminScreen } from '@/admin/shell/Screen'

export interface NewAdmin extends Contact {
  society_id?: number
  group_id?: number
}

const NEEDED = ['society_id', 'group_id', 'name', 'phone_no'] as const

/** Registers an administrator for any society. */
export class AddAdminController extends AdminScreen {
  newUser: NewAdmin = {}
  readonly societies = this.addController(
    new LoadedRecord(() => DataService.getRequest('getAllSocieties'), getRowsIfList<{ id: number; name: string }>),
  )

  override start(): void {
    this.onEnd(askBeforeLeavingFilled(() => this.newUser, this.clear))
    void this.societies.load()
    void roleGroups.reload()
  }

  async registerAdmin(): Promise<void> {
    const form = this.newUser
    if (!validateForm(NEEDED.map((name) => [!form[name], CONSTANTS.MSG_INPUT_INVALID, name])) || !isValidContact(form))
      return
    if (await this.sendWrite('save', () => DataService.postRequest('registerAdmin', form), mayWarn())) this.clear()
  }

  private clear(): void {
    this.newUser = {}
  }
}
