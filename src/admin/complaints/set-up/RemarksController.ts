import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { ask } from '@/common/ui/dialogs/ask'
import { Table } from '@/common/ui/lists/Table'
import { cStatuses, REMARK_TYPE, type CustomRemark } from '../status/statusRemarks'

/** The remarks that staff may pick when they change a complaint's status. */
export class RemarksController extends Controller {
  readonly table = new Table(() => cStatuses.rows)

  override start(): void {
    void cStatuses.changed()
  }

  async addCustomRemark(): Promise<void> {
    await ask({
      heading: LANG.CUSTOM_REMARKS,
      fields: { remarks: { type: 'text', label: LANG.REMARKS, needed: LANG.STATUS_CANNOT_BE_EMPTY } },
      ok: LANG.SAVE,
      save: ({ remarks }) => this.post('addcustomremark', { type: REMARK_TYPE, remarks }),
    })
  }

  async deleteCustomRemark({ id }: CustomRemark): Promise<void> {
    await this.post('deletecustomremark', { id }, `delete ${id}`)
  }

  private async post(path: string, body: object, name = path): Promise<boolean> {
    const saved = await this.send(name, () => DataService.postRequest(path, body))
    if (saved) void cStatuses.changed()
    return Boolean(saved)
  }
}
