import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt, type Answers } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import { ComplianceService } from '@/vantix/api/ComplianceService'
import type { MasterCompliance } from '@/vantix/records/compliance'
import { DEFAULT_LEAD_TIME } from '@/vantix/renewables/leadTimes'

const FIELDS = {
  Name: { type: 'text', label: LANG.NAME, required: true },
  start: { type: 'date', label: LANG.START_DATE, required: true },
  due: { type: 'date', label: LANG.TASK_DUE_DATE, required: true },
} as const

/**
 * Adds a series of compliance items and its first item. Create a new controller for each dialog, because the previous
 * controller may still be saving.
 */
export class AddMcController extends Controller {
  /** The series that was added. It is kept so that another attempt to save doesn't add a second series. */
  private master?: MasterCompliance

  /** Returns whether a series of compliance items was added. */
  async open(): Promise<boolean> {
    await openPrompt({ heading: LANG.ADD_COMPLIANCE, fields: FIELDS, okLabel: LANG.SAVE, onSave: this.save })
    return Boolean(this.master)
  }

  private async save({ Name, start, due }: Answers<typeof FIELDS>): Promise<boolean> {
    if (!validateForm([[start > due, LANG.START_DATE_AFTER_DUE_DATE, 'start']])) return false
    const master = await this.addOrRenameMaster(Name)
    if (!master) return false
    const firstComplianceItem = {
      Name: master.Name,
      'Start Date': start,
      'Due Date': due,
      master_compliance_uuid: master.uuid,
      Status: 'ACTIVE',
    }
    return Boolean(await this.sendWrite('item', () => ComplianceService.addCompliance(firstComplianceItem)))
  }

  private async addOrRenameMaster(Name: string): Promise<MasterCompliance | undefined> {
    const { master } = this
    if (!master) {
      const addMaster = () =>
        ComplianceService.addMasterCompliance({ Name, active: true, _auto_status_open: DEFAULT_LEAD_TIME })
      return (this.master = (await this.sendWrite('master', addMaster))?.data)
    }
    if (master.Name === Name) return master
    const renamed = await this.sendWrite('master', () => ComplianceService.updateMc({ uuid: master.uuid, Name }))
    return renamed && Object.assign(master, { Name })
  }
}
