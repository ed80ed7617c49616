import { watch } from 'vue'
import { findCurrentVersion } from '@/common/http/current'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/copy'
import { mergeChanges } from '@/common/screen/laidOver'
import { getSignedInUser } from '@/common/session/session'
import { askBeforeLeavingWhile } from '@/common/ui/dialogs/backStack'
import { ComplianceService } from '../api/ComplianceService'
import { PMService } from '../api/PMService'
import type { Schedule } from '../records/pm'
import type { ScheduleDraft, ScheduleProps } from './openSchedules'

export interface ScheduleForm {
  key: number
  values: ScheduleDraft
  /** As the service has it. */
  stored?: ScheduleDraft
}

/** At nine, every day. */
const NEW: ScheduleDraft = { name: 'Schedule', cron: '0 9 * * *' }

const differ = (one: ScheduleDraft, other?: ScheduleDraft) =>
  (['cron', 'Name'] as const).some((key) => (one[key] ?? '') !== (other?.[key] ?? ''))

const hasUuid = (reply: ApiReply<Schedule>) => isSuccess(reply) && Boolean(reply.data?.uuid)

export class AddScheduleController extends Controller {
  forms: ScheduleForm[]
  private nextKey = 0

  constructor(private readonly props: ScheduleProps) {
    super()
    this.forms = (props.activePm.schedules ?? []).map(this.formOf)
  }

  get mayAdd(): boolean {
    return this.props.options?.allowMultiple !== false || !this.forms.length
  }

  /** Its picker has buttons only. One that was added and not touched is nothing to lose, unless it is all there is. */
  private get isToBeSaved(): boolean {
    const isNoneStored = this.forms.length > 0 && this.forms.every(({ stored }) => !stored)
    return isNoneStored || this.forms.some(({ values, stored = NEW }) => differ(values, stored))
  }

  override start(): void {
    const { activePm, options } = this.props
    if (options?.isNew) this.addSchedule()
    const chosen = () => this.forms.map(({ values }) => ({ ...values }))
    if (!activePm.pm) return this.onEnd(watch(chosen, (schedules) => (activePm.schedules = schedules)))
    this.onEnd(watch(() => activePm.schedules, this.follow))
    this.onEnd(askBeforeLeavingWhile(() => this.isToBeSaved))
  }

  isUnsaved({ values, stored }: ScheduleForm): boolean {
    return Boolean(this.props.activePm.pm) && differ(values, stored)
  }

  isBusy({ key }: ScheduleForm): boolean {
    return this.isPending(`schedule ${key}`)
  }

  addSchedule(): void {
    this.forms.push({ key: this.nextKey++, values: { ...NEW } })
  }

  async updateScheduleExpression(form: ScheduleForm): Promise<void> {
    const { pm, type } = this.props.activePm
    if (form.values.uuid) return this.update(form)
    if (!pm) return

    const service = type === 'COMPLIANCE' ? ComplianceService : PMService
    const typed = { ...form.values }
    const added = { ...typed, active: true, pm_uuid: pm.uuid, created_by: getSignedInUser().id }
    const reply = await this.sendWrite(`schedule ${form.key}`, () => service.addSchedule(added), {
      isAccepted: hasUuid,
    })
    if (reply) this.accept(form, typed, { ...added, uuid: reply.data!.uuid })
  }

  /** The switch goes back when the service refuses. */
  async setActive(form: ScheduleForm, active: boolean): Promise<void> {
    form.values.active = active
    await this.updateScheduleExpression(form)
    form.values.active = form.stored?.active
  }

  async deleteSchedule({ key, values }: ScheduleForm): Promise<void> {
    if (!(await this.sendWrite(`schedule ${key}`, () => PMService.deleteSchedule({ uuid: values.uuid! })))) return
    this.forms = this.forms.filter((form) => form.key !== key)
    this.tellHost()
  }

  /** The service plans from what it is sent, so that is the whole schedule, with what a colleague has changed. */
  private async update(form: ScheduleForm): Promise<void> {
    const { pm, type } = this.props.activePm
    const stored = form.stored as Schedule
    const typed = { ...form.values }
    let changed = stored
    const save = async () => {
      // No call reads those of a compliance item alone.
      const now =
        type === 'COMPLIANCE' ? stored : await findCurrentVersion(stored, PMService.getSchedule({ pm_uuid: pm!.uuid }))
      changed = mergeChanges(now, valuesOf(stored), typed as Schedule)
      return PMService.updateSchedule(changed)
    }
    const reply = await this.sendWrite(`schedule ${form.key}`, save, { isRepeatable: true })
    if (reply) this.accept(form, typed, { ...changed, updated_at: reply.data?.updated_at ?? changed.updated_at })
  }

  /** What was typed while the request was out stays in the form. */
  private accept(form: ScheduleForm, typed: ScheduleDraft, stored: ScheduleDraft): void {
    form.values = mergeChanges(valuesOf(stored), typed, form.values)
    form.stored = stored
    this.tellHost()
  }

  /** The host reads them again after a lost answer. What is not saved lies over them. */
  private follow(schedules: ScheduleDraft[] = []): void {
    const now = new Map(schedules.map((schedule) => [schedule.uuid, schedule]))
    this.forms = this.forms.filter(({ values: { uuid } }) => !uuid || now.has(uuid))
    for (const form of this.forms) {
      const stored = form.stored && now.get(form.stored.uuid)
      if (!stored) continue
      form.values = mergeChanges(valuesOf(stored), valuesOf(form.stored!), form.values)
      form.stored = stored
      now.delete(stored.uuid)
    }
    this.forms.push(...[...now.values()].map(this.formOf))
  }

  private formOf(stored: ScheduleDraft): ScheduleForm {
    return { key: this.nextKey++, values: valuesOf(stored), stored }
  }

  private tellHost(): void {
    this.props.activePm.schedules = this.forms.flatMap(({ stored }) => stored ?? [])
  }
}

const valuesOf = (stored: ScheduleDraft) => ({ ...deepCopy(stored), cron: stored.cron ?? '' })
