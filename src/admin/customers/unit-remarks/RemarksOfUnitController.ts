import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { confirmDeletion } from '@/common/ui/dialogs/ask'
import { openEditorDialog } from '@/admin/blocks/openEditor'
import type { UnitRemark } from './openUnitRemarks'
import { RemarkEditor, type RemarkedUnit } from './RemarkEditor'

export class RemarksOfUnitController extends Controller {
  readonly userUnitRemarks = this.addController(new LoadedRecord(this.getUnitRemarks, getRowsIfList<UnitRemark>))

  constructor(private readonly unit: RemarkedUnit) {
    super()
  }

  override start(): void {
    void this.userUnitRemarks.load()
  }

  openRemarkEditor(remark?: UnitRemark): Promise<void> {
    return openEditorDialog(new RemarkEditor(this.unit, remark, this.userUnitRemarks.reload))
  }

  async openConfirmDeleteRemark({ id, remark }: UnitRemark): Promise<void> {
    if (!(await confirmDeletion([LANG.DO_YOU_WANT_TO_DELETE_THIS_UNIT_REMARK, remark]))) return
    const deleteUnitRemark = () => DataService.deleteRequest(encodedPath`unitremark?id=${id}`)
    await this.sendWrite(`delete ${id}`, deleteUnitRemark)
    await this.userUnitRemarks.reload()
  }

  private getUnitRemarks() {
    return DataService.postRequest('unitremarks', { flat_no: this.unit.flat_no })
  }
}
