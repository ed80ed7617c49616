import { currentTimestamp } from '@/common/format/dates'
import { OutdatedError } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { hasRight } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { showOneSuccess, toast } from '@/common/toast'
import { site } from '@/vantix/frame/siteCaches'
import type { WorkOrder, WorkOrderStatus } from '@/vantix/records/workOrder'
import type { Edits } from '@/vantix/viewer/RecordEditor'
import { isApproved, mayMove } from '../rules'
import type { OpenOrder } from './OpenOrder'
import { historyWith } from './storedJson'

/** Status and approval. Neither shows, nor enters the history, before the service has accepted it. */
export class StatusMoves extends Controller {
  isMoving = false
  private readonly user = getSignedInUser()

  constructor(
    private readonly viewer: OpenOrder,
    /** Why the work order cannot be completed yet; undefined when it can. */
    private readonly findProblem: () => Promise<string | string[] | undefined>,
  ) {
    super()
  }

  get options(): { name: string; isAllowed: boolean }[] {
    const current = site.PPMSTATUS[this.viewer.wo.Status]
    return Object.keys(site.PPMSTATUS).map((name) => ({ name, isAllowed: mayMove(current, name) }))
  }

  get isCompleted(): boolean {
    return this.viewer.wo.Status === 'COMPLETED'
  }

  get isApproved(): boolean {
    return isApproved(this.viewer.wo)
  }

  get mayApprove(): boolean {
    return this.isCompleted && hasRight(this.user.permissions, 'PPM_WOAPR', 'U')
  }

  /** Asks no status table whether the move is allowed: "Mark as Completed" works from any status. */
  async changeStatus(name: string): Promise<void> {
    const status = site.PPMSTATUS[name]
    const shown = this.viewer.wo.Status
    if (!status) return toast('warning', site.loaded ? LANG.COULD_NOT_LOAD : LANG.PLEASE_WAIT)
    if (name === shown) return
    await this.once(async () => {
      if (name === 'COMPLETED' && !(await this.passesChecks())) return
      await this.viewer.editor.saveChange((wo) => {
        if (wo.Status === name) return {}
        const isClosed = site.PPMSTATUS[wo.Status]?.Type === 'CLOSED'
        if (isClosed && wo.Status !== shown) throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
        return this.moveOf(wo, status)
      })
    })
  }

  async toggleApproval(): Promise<void> {
    if (!this.mayApprove) return
    const [t, u] = [currentTimestamp(), this.user.id]
    const wasApproved = this.isApproved
    const [s, approved_by, approved_at] = wasApproved ? ['Unapproved', null, null] : ['Approved', u, t]
    await this.once(() =>
      this.viewer.editor.saveChange((wo) => {
        if (wo.Status !== 'COMPLETED') throw new OutdatedError(LANG.RECORD_HAS_CHANGED)
        if (isApproved(wo) !== wasApproved) return {}
        return { approved_by, approved_at, _uh: historyWith(wo, { t, s, u }) }
      }),
    )
  }

  private moveOf(wo: WorkOrder, { Name, uuid, Type }: WorkOrderStatus): Edits<WorkOrder> {
    const [t, u] = [currentTimestamp(), this.user.id]
    return {
      Status: Name,
      status_uuid: uuid,
      _uh: historyWith(wo, { t, s: Name, u }),
      ...(Name === 'COMPLETED' && { completed_at: t }),
      ...(Type === 'CLOSED' && { closed_by: u }),
    }
  }

  /** What the checks rest on is stored first: a work order must not be completed on remarks that are then lost. */
  private async passesChecks(): Promise<boolean> {
    const { viewer } = this
    const { instruction_remark, _log_forms_response } = viewer.wo
    const isSaved = await viewer.updateObject({ instruction_remark, _log_forms_response })
    const problem = isSaved ? await this.findProblem() : [LANG.CHANGES_NOT_SAVED, viewer.wo.Name]
    toast('error', problem)
    return !problem
  }

  private async once(work: () => Promise<unknown>): Promise<void> {
    if (this.isMoving) return
    this.isMoving = true
    await showOneSuccess(`move ${this.viewer.wo.uuid}`, work).finally(() => (this.isMoving = false))
    // Where a colleague was faster, the lists show that, too.
    this.viewer.announce('edited')
  }
}
