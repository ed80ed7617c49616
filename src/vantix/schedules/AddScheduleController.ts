import { watch } from 'vue'
import { findCurrentVersion } from '@/common/http/currentVersion'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/deepCopy'
import { mergeChanges } from '@/common/screen/mergeChanges'
import { getSignedInUser } from '@/common/session/session'
import { askBeforeLeavingWhile } from '@/common/ui/dialogs/backStack'
import { ComplianceService } from '../api/ComplianceService'
import { PMService } from '../api/PMService'
import type { Schedule } from '../records/pm'
import type { ScheduleDraft, ScheduleProps } from './openSchedules'

export interface ScheduleForm {
  key: number
  values: ScheduleDraft
  stored?: ScheduleDraft
}

/** Every day at 9:00. */
const NEW_SCHEDULE: ScheduleDraft = { name: 'Schedule', cron: '0 9 * * *' }

const isDifferent = (one: ScheduleDraft, other?: ScheduleDraft) =>
  (['cron', 'Name'] as const).some((key) => (one[key] ?? '') !== (other?.[key] ?? ''))

const hasUuid = (reply: ApiReply<Schedule>) => isSuccess(reply) && Boolean(reply.data?.uuid)

export class AddScheduleController extends Controller {
  forms: ScheduleForm[]
  private nextKey = 0

  constructor(private readonly props: ScheduleProps) {
    super()
    this.forms = (props.activePm.schedules ?? []).map(this.createForm)
  }

  get canAdd(): boolean {
    return this.props.options?.allowMultiple !== false || !this.forms.length
  }

  /**
   * Includes changes by the buttons of the cron picker, which the dialog itself doesn't notice. A new schedule that
   * nobody has edited only counts if no schedule is stored.
   */
  private get hasUnsavedForms(): boolean {
    const isNoneStored = this.forms.length > 0 && this.forms.every(({ stored }) => !stored)
    return isNoneStored || this.forms.some(({ values, stored = NEW_SCHEDULE }) => isDifferent(values, stored))
  }

  override start(): void {
    const { activePm, options } = this.props
    if (options?.isNew) this.addSchedule()
    const getFormValues = () => this.forms.map(({ values }) => ({ ...values }))
    if (!activePm.pm) return this.onEnd(watch(getFormValues, (schedules) => (activePm.schedules = schedules)))
    this.onEnd(watch(() => activePm.schedules, this.mergeSchedulesIntoForms))
    this.onEnd(askBeforeLeavingWhile(() => this.hasUnsavedForms))
  }

  isUnsaved({ values, stored }: ScheduleForm): boolean {
    return Boolean(this.props.activePm.pm) && isDifferent(values, stored)
  }

  isSaving({ key }: ScheduleForm): boolean {
    return this.isPending(`schedule ${key}`)
  }

  addSchedule(): void {
    this.forms.push({ key: this.nextKey++, values: { ...NEW_SCHEDULE } })
  }

  async updateScheduleExpression(form: ScheduleForm): Promise<void> {
    const { pm, type } = this.props.activePm
    if (form.values.uuid) return this.updateStoredSchedule(form)
    if (!pm) return

    const service = type === 'COMPLIANCE' ? ComplianceService : PMService
    const sentValues = { ...form.values }
    const newSchedule = { ...sentValues, active: true, pm_uuid: pm.uuid, created_by: getSignedInUser().id }
    const reply = await this.sendWrite(`schedule ${form.key}`, () => service.addSchedule(newSchedule), {
      isAccepted: hasUuid,
    })
    if (reply) this.applySavedSchedule(form, sentValues, { ...newSchedule, uuid: reply.data!.uuid })
  }

  /** If the service refuses the change, the switch returns to the stored value. */
  async saveActiveState(form: ScheduleForm, active: boolean): Promise<void> {
    form.values.active = active
    await this.updateScheduleExpression(form)
    form.values.active = form.stored?.active
  }

  async deleteSchedule({ key, values }: ScheduleForm): Promise<void> {
    if (!(await this.sendWrite(`schedule ${key}`, () => PMService.deleteSchedule({ uuid: values.uuid! })))) return
    this.forms = this.forms.filter((form) => form.key !== key)
    this.updateActivePmSchedules()
  }

  /**
   * Sends the whole schedule with other people's latest changes, because the service plans the work orders from this
   * request alone.
   */
  private async updateStoredSchedule(form: ScheduleForm): Promise<void> {
    const { pm, type } = this.props.activePm
    const stored = form.stored as Schedule
    const sentValues = { ...form.values }
    let changedSchedule = stored
    const sendUpdate = async () => {
      // The latest schedule of a compliance item can't be loaded, because there is no request for it.
      const latestSchedule =
        type === 'COMPLIANCE' ? stored : await findCurrentVersion(stored, PMService.getSchedule({ pm_uuid: pm!.uuid }))
      changedSchedule = mergeChanges(latestSchedule, toFormValues(stored), sentValues as Schedule)
      return PMService.updateSchedule(changedSchedule)
    }
    const reply = await this.sendWrite(`schedule ${form.key}`, sendUpdate, { isRepeatable: true })
    if (reply)
      this.applySavedSchedule(form, sentValues, {
        ...changedSchedule,
        updated_at: reply.data?.updated_at ?? changedSchedule.updated_at,
      })
  }

  /** Keeps what the person has typed while the request was pending. */
  private applySavedSchedule(form: ScheduleForm, sentValues: ScheduleDraft, stored: ScheduleDraft): void {
    form.values = mergeChanges(toFormValues(stored), sentValues, form.values)
    form.stored = stored
    this.updateActivePmSchedules()
  }

  /** Called when the schedules were loaded again, for example after a save without a response. Keeps unsaved edits. */
  private mergeSchedulesIntoForms(schedules: ScheduleDraft[] = []): void {
    const storedByUuid = new Map(schedules.map((schedule) => [schedule.uuid, schedule]))
    this.forms = this.forms.filter(({ values: { uuid } }) => !uuid || storedByUuid.has(uuid))
    for (const form of this.forms) {
      const stored = form.stored && storedByUuid.get(form.stored.uuid)
      if (!stored) continue
      form.values = mergeChanges(toFormValues(stored), toFormValues(form.stored!), form.values)
      form.stored = stored
      storedByUuid.delete(stored.uuid)
    }
    this.forms.push(...[...storedByUuid.values()].map(this.createForm))
  }

  private createForm(stored: ScheduleDraft): ScheduleForm {
    return { key: this.nextKey++, values: toFormValues(stored), stored }
  }

  private updateActivePmSchedules(): void {
    this.props.activePm.schedules = this.forms.flatMap(({ stored }) => stored ?? [])
  }
}

const toFormValues = (stored: ScheduleDraft) => ({ ...deepCopy(stored), cron: stored.cron ?? '' })
