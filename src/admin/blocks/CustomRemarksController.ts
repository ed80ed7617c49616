import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import type { LookUpList } from '@/common/society/LookUpList'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { Table } from '@/common/ui/lists/Table'

export interface CustomRemark {
  id: number
  remarks: string
}

/** Manages the predefined remarks of one `type`. Forms offer them as choices. */
export class CustomRemarksController extends Controller {
  readonly table = new Table(() => this.list.rows)

  constructor(
    private readonly list: LookUpList<CustomRemark>,
    private readonly type: string,
    /** The message for an empty remark. Without it, an empty remark is sent, and the service accepts or refuses it. */
    private readonly emptyRemarkMessage?: string,
  ) {
    super()
  }

  override start(): void {
    void this.list.reload()
  }

  async addCustomRemark(): Promise<void> {
    await openPrompt({
      heading: LANG.CUSTOM_REMARKS,
      fields: { remarks: { type: 'text', label: LANG.REMARKS, required: this.emptyRemarkMessage } },
      okLabel: LANG.SAVE,
      onSave: ({ remarks }) => this.postAndReloadList('addcustomremark', { type: this.type, remarks }),
    })
  }

  async deleteCustomRemark({ id }: CustomRemark): Promise<void> {
    await this.postAndReloadList('deletecustomremark', { id }, `delete ${id}`)
  }

  private async postAndReloadList(path: string, body: object, actionId = path): Promise<boolean> {
    return Boolean(
      await this.sendWrite(actionId, () => DataService.postRequest(path, body), { reloadAfterwards: this.list.reload }),
    )
  }
}
