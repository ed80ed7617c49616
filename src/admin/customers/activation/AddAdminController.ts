import { CONSTANTS } from '@/common/constants'
import { DataService } from '@/common/http/DataService'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { passes } from '@/common/ui/inputs/checks'
import { isValidContact, type Contact } from '../roles/contactFields'
import { mayWarn } from '../roles/replies'
import { roleGroups } from '../roles/roleGroups'
import { askOnceFilled } from '@/admin/blocks/askOnceFilled'
import { Screen } from '@/admin/shell/Screen'

export interface NewAdmin extends Contact {
  society_id?: number
  group_id?: number
}

const NEEDED = ['society_id', 'group_id', 'name', 'phone_no'] as const

/** Registers an administrator for any society. */
export class AddAdminController extends Screen {
  newUser: NewAdmin = {}
  readonly societies = this.has(
    new Loaded(() => DataService.getRequest('getAllSocieties'), listIn<{ id: number; name: string }>),
  )

  override start(): void {
    this.onEnd(askOnceFilled(() => this.newUser, this.clear))
    void this.societies.load()
    void roleGroups.reload()
  }

  async registerAdmin(): Promise<void> {
    const form = this.newUser
    if (!passes(NEEDED.map((name) => [!form[name], CONSTANTS.MSG_INPUT_INVALID, name])) || !isValidContact(form)) return
    if (await this.send('save', () => DataService.postRequest('registerAdmin', form), mayWarn())) this.clear()
  }

  private clear(): void {
    this.newUser = {}
  }
}
