import { getRights } from '@/common/rights/hasRight'
import { getSignedInUser } from '@/common/session/session'
import { WholeList } from '@/common/ui/lists/WholeList'
import { ComplianceService } from '@/vantix/api/ComplianceService'
import type { MasterRow } from '@/vantix/records/compliance'
import { RecordList } from '@/vantix/viewer/RecordList'
import { AddMcController } from './AddMcController'

/** The list of the site's series of compliance items. A series contains, for example, a licence and its renewals. */
export class ComplianceMultiViewController extends RecordList<MasterRow, MasterRow> {
  readonly rights = getRights(getSignedInUser().permissions, 'PPM_CMP')
  readonly pages = this.addController(new WholeList<MasterRow>(() => ComplianceService.getMasterCompliances()))

  override start(): void {
    super.start()
    this.pages.start()
  }

  getRecord(row: MasterRow): MasterRow {
    return row
  }

  async add(): Promise<void> {
    if (await new AddMcController().open()) await this.pages.reload()
  }
}
