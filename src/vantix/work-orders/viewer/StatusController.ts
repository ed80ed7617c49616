import { currentTimestamp } from '@/common/format/dates'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { hasRight } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { runWithOneSuccessToast, toast } from '@/common/toast'
import { site } from '@/vantix/frame/siteCaches'
import type { WorkOrder, WorkOrderStatus } from '@/vantix/records/workOrder'
import type { Edits } from '@/vantix/viewer/RecordEditor'
import { isApproved, isStatusChangeAllowed } from '../rules'
import type { ViewerContext } from './ViewerContext'
import { addToHistoryJson } from './storedJson'

/** Changes the status and the approval of a work order. A change is only shown when the service has accepted it. */
export class StatusController extends Controller {
  isSaving = false
  private readonly user = getSignedInUser()

  constructor(
    private readonly viewer: ViewerContext,
    private readonly findCompletionProblem: () => Promise<string | string[] | undefined>,
  ) {
    super()
  }

  get statusOptions(): { name: string; isAllowed: boolean }[] {
    const current = site.PPMSTATUS[this.viewer.wo.Status]
    return Object.keys(site.PPMSTATUS).map((name) => ({ name, isAllowed: isStatusChangeAllowed(current, name) }))
  }

  get isCompleted(): boolean {
    return this.viewer.wo.Status === 'COMPLETED'
  }

  get isApproved(): boolean {
    return isApproved(this.viewer.wo)
  }

  get canApprove(): boolean {
    return this.isCompleted && hasRight(this.user.permissions, 'PPM_WOAPR', 'U')
  }

  /** Doesn't check whether the new status may follow the current one, because "Mark as Completed" is always allowed. */
  async changeStatus(name: string): Promise<void> {
    const newStatus = site.PPMSTATUS[name]
    const shownStatus = this.viewer.wo.Status
    if (!newStatus) return toast('warning', site.loaded ? LANG.COULD_NOT_LOAD : LANG.PLEASE_WAIT)
    if (name === shownStatus) return
    await this.saveAndUpdateLists(async () => {
      if (name === 'COMPLETED' && !(await this.saveAndCheckCompletion())) return
      await this.viewer.editor.saveThenShowEdits((wo) => {
        if (wo.Status === name) return {}
        const isClosed = site.PPMSTATUS[wo.Status]?.Type === 'CLOSED'
        if (isClosed && wo.Status !== shownStatus) throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
        return this.createStatusEdits(wo, newStatus)
      })
    })
  }

  async toggleApproval(): Promise<void> {
    if (!this.canApprove) return
    const [time, userId] = [currentTimestamp(), this.user.id]
    const wasApproved = this.isApproved
    const [historyText, approved_by, approved_at] = wasApproved
      ? ['Unapproved', null, null]
      : ['Approved', userId, time]
    await this.saveAndUpdateLists(() =>
      this.viewer.editor.saveThenShowEdits((wo) => {
        if (wo.Status !== 'COMPLETED') throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
        if (isApproved(wo) !== wasApproved) return {}
        return { approved_by, approved_at, _uh: addToHistoryJson(wo, { t: time, s: historyText, u: userId }) }
      }),
    )
  }

  private createStatusEdits(wo: WorkOrder, { Name, uuid, Type }: WorkOrderStatus): Edits<WorkOrder> {
    const [time, userId] = [currentTimestamp(), this.user.id]
    return {
      Status: Name,
      status_uuid: uuid,
      _uh: addToHistoryJson(wo, { t: time, s: Name, u: userId }),
      ...(Name === 'COMPLETED' && { completed_at: time }),
      ...(Type === 'CLOSED' && { closed_by: userId }),
    }
  }

  /**
   * Saves the remarks and log book results before they are checked. Otherwise a work order could be completed with data
   * that is then not saved.
   */
  private async saveAndCheckCompletion(): Promise<boolean> {
    const { viewer } = this
    const { instruction_remark, _log_forms_response } = viewer.wo
    const isSaved = await viewer.updateObject({ instruction_remark, _log_forms_response })
    const problem = isSaved ? await this.findCompletionProblem() : [LANG.CHANGES_NOT_SAVED, viewer.wo.Name]
    toast('error', problem)
    return !problem
  }

  private async saveAndUpdateLists(save: () => Promise<unknown>): Promise<void> {
    if (this.isSaving) return
    this.isSaving = true
    await runWithOneSuccessToast(`move ${this.viewer.wo.uuid}`, save).finally(() => (this.isSaving = false))
    // The lists are also updated after a refusal, because another person may have changed the status first.
    this.viewer.notifyListsOfChange('edited')
  }
}
