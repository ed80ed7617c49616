import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import type { LookUpList } from '@/common/society/lookUp'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { Table } from '@/common/ui/lists/Table'

export interface CustomRemark {
  id: number
  remarks: string
}

/** Keeps the ready-made remarks of one `type`, which a form then offers from `list`. */
export class CustomRemarksController extends Controller {
  readonly table = new Table(() => this.list.rows)

  constructor(
    private readonly list: LookUpList<CustomRemark>,
    private readonly type: string,
    /** The message for an empty remark. Without it, an empty one is sent and the service decides. */
    private readonly needed?: string,
  ) {
    super()
  }

  override start(): void {
    void this.list.reload()
  }

  async addCustomRemark(): Promise<void> {
    await askQuestion({
      heading: LANG.CUSTOM_REMARKS,
      fields: { remarks: { type: 'text', label: LANG.REMARKS, required: this.needed } },
      okLabel: LANG.SAVE,
      onSave: ({ remarks }) => this.post('addcustomremark', { type: this.type, remarks }),
    })
  }

  async deleteCustomRemark({ id }: CustomRemark): Promise<void> {
    await this.post('deletecustomremark', { id }, `delete ${id}`)
  }

  private async post(path: string, body: object, name = path): Promise<boolean> {
    return Boolean(
      await this.sendWrite(name, () => DataService.postRequest(path, body), { reloadAfterwards: this.list.reload }),
    )
  }
}
