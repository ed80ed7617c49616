import { rightsOn } from '@/common/rights/hasRight'
import { signedInUser } from '@/common/session/session'
import { WholeList } from '@/common/ui/lists/WholeList'
import { ComplianceService } from '@/vantix/api/ComplianceService'
import type { MasterRow } from '@/vantix/records/compliance'
import { RecordList } from '@/vantix/viewer/RecordList'
import { AddMcController } from './AddMcController'

/** The site's master compliances. */
export class ComplianceMultiViewController extends RecordList<MasterRow, MasterRow> {
  readonly rights = rightsOn(signedInUser().permissions, 'PPM_CMP')
  readonly pages = this.has(new WholeList<MasterRow>(() => ComplianceService.getMasterCompliances()))

  override start(): void {
    super.start()
    this.pages.start()
  }

  recordOf(row: MasterRow): MasterRow {
    return row
  }

  async add(): Promise<void> {
    if (await new AddMcController().open()) await this.pages.reload()
  }
}
