import { watch } from 'vue'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { copy } from '@/common/screen/copy'
import { signedInUser } from '@/common/session/session'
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

const EDITED = ['cron', 'Name', 'active'] as const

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

  override start(): void {
    const { activePm, options } = this.props
    if (options?.isNew || (activePm.pm && !this.forms.length)) this.addSchedule()
    const chosen = () => this.forms.map(({ values }) => ({ ...values }))
    if (activePm.pm) this.onEnd(watch(() => activePm.schedules, this.follow))
    else this.onEnd(watch(chosen, (schedules) => (activePm.schedules = schedules)))
  }

  isUnsaved({ values, stored }: ScheduleForm): boolean {
    const differs = (key: 'cron' | 'Name') => (values[key] ?? '') !== (stored?.[key] ?? '')
    return Boolean(this.props.activePm.pm) && (differs('cron') || differs('Name'))
  }

  isBusy({ key }: ScheduleForm): boolean {
    return this.busy(`schedule ${key}`)
  }

  addSchedule(): void {
    this.forms.push({ key: this.nextKey++, values: { name: 'Schedule', cron: '0 9 * * *' } })
  }

  async updateScheduleExpression(form: ScheduleForm): Promise<void> {
    const { pm, type } = this.props.activePm
    const { uuid } = form.values
    if (uuid) return this.update(form, uuid)
    if (!pm) return

    const service = type === 'COMPLIANCE' ? ComplianceService : PMService
    const own = { active: true, pm_uuid: pm.uuid, created_by: signedInUser().id }
    const sent = { ...form.values, ...own }
    const reply = await this.send(`schedule ${form.key}`, () => service.addSchedule(sent), { accepted: hasUuid })
    if (reply) this.accept(form, sent, { ...own, uuid: reply.data!.uuid })
  }

  /** The switch goes back when the service refuses. */
  async setActive(form: ScheduleForm, active: boolean): Promise<void> {
    form.values.active = active
    await this.updateScheduleExpression(form)
    form.values.active = form.stored?.active
  }

  async deleteSchedule({ key, values }: ScheduleForm): Promise<void> {
    if (!(await this.send(`schedule ${key}`, () => PMService.deleteSchedule({ uuid: values.uuid! })))) return
    this.forms = this.forms.filter((form) => form.key !== key)
    this.tellHost()
  }

  /** Only what was changed, since a colleague may have switched it off. */
  private async update(form: ScheduleForm, uuid: string): Promise<void> {
    const sent = { ...form.values }
    const keys = EDITED.filter((key) => sent[key] !== form.stored?.[key])
    const change = Object.fromEntries(keys.map((key) => [key, sent[key]]))
    const reply = await this.send(`schedule ${form.key}`, () => PMService.updateSchedule({ uuid, ...change }))
    if (reply) this.accept(form, sent, { updated_at: reply.data?.updated_at ?? sent.updated_at })
  }

  /** What was typed while the request was out stays in the form. */
  private accept(form: ScheduleForm, sent: ScheduleDraft, added: Partial<Schedule>): void {
    Object.assign(form.values, added)
    form.stored = { ...sent, ...added }
    this.tellHost()
  }

  /** The host reads them again after a lost answer. What is not saved stays. */
  private follow(schedules: ScheduleDraft[] = []): void {
    const stored = new Map(schedules.map((schedule) => [schedule.uuid, schedule]))
    this.forms = this.forms.filter(({ values: { uuid } }) => !uuid || stored.delete(uuid))
    this.forms.push(...[...stored.values()].map(this.formOf))
  }

  private formOf(stored: ScheduleDraft): ScheduleForm {
    return { key: this.nextKey++, values: { ...copy(stored), cron: stored.cron ?? '' }, stored }
  }

  private tellHost(): void {
    this.props.activePm.schedules = this.forms.flatMap(({ stored }) => stored ?? [])
  }
}
