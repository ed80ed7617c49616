import { watch } from 'vue'
import { isSameId } from '@/common/format/lookupMaps'
import { isSuccess } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { getRights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { readSession } from '@/common/session/session'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { CameraService } from '@/common/ui/files/CameraService'
import { toast } from '@/common/toast'
import { InstructionService, type NewInstruction } from '../api/InstructionService'
import { isSameValue } from '../forms/fieldValues'
import { isOpen, type Instruction, type InstructionOwner } from '../records/instruction'
import { getInstructionEdits, type FileField, type InstructionEdits } from './InstructionEdits'
import { DEFAULT_GROUP, groupsOf, progressOf, type Group } from './instructionList'
import type { InstructionForm } from './InstructionTypeController'
import { selectChecklist } from './selectChecklist'

export interface InstructionProps {
  addTo: 'pm' | 'wo' | 'cl'
  parent: { uuid: string; Status?: unknown }
  insList: readonly Instruction[]
  showChecklist?: boolean
  restriction?: { enable: boolean }
}

const CREATE = {
  pm: (one: NewInstruction, pm_uuid: string) => InstructionService.createInstructionWithPm({ ...one, pm_uuid }),
  wo: (one: NewInstruction, wo_uuid: string) => InstructionService.createInstructionWithWo({ ...one, wo_uuid }),
  cl: (one: NewInstruction, cl_uuid: string) => InstructionService.createInstructionWithChecklist({ ...one, cl_uuid }),
}

export class InstructionController extends Controller {
  readonly rights = getRights(readSession()?.permissions, 'PPM_IST')
  readonly edits: InstructionEdits
  building: boolean
  /** Our own copy of what the service has accepted: the host's list follows too late for two replies in a row. */
  private insList: readonly Instruction[] = []

  constructor(
    private readonly props: InstructionProps,
    private readonly tellHost: (list: Instruction[]) => void,
  ) {
    super()
    // A checklist is never answered, only built.
    this.building = props.addTo === 'cl' && this.rights.update
    this.edits = getInstructionEdits(props.parent.uuid, props.addTo.toUpperCase() as InstructionOwner)
  }

  override start(): void {
    const follow = (list: readonly Instruction[]) => (this.insList = list)
    this.onEnd(watch(() => this.props.insList, follow, { immediate: true }))
    this.onEnd(this.edits.follow(this.merge))
  }

  get groups(): Group[] {
    return groupsOf(this.insList.map(this.edits.appliedTo))
  }

  get groupNames(): string[] {
    return this.groups.flatMap(({ name }) => name || [])
  }

  get progress() {
    return progressOf(this.insList)
  }

  get isRestricted(): boolean {
    const { parent, restriction, addTo } = this.props
    return parent.Status === 'COMPLETED' || Boolean(restriction?.enable) || addTo === 'cl'
  }

  /** Why a work order's instructions cannot be answered. */
  get lockReason(): string | undefined {
    const { parent, restriction, addTo } = this.props
    if (parent.Status === 'COMPLETED') return LANG.LOCKED_AS_COMPLETED
    if (restriction?.enable) return LANG.LOCKED_AS_LATE
    return addTo === 'wo' && !this.rights.update ? LANG.LOCKED_WITHOUT_RIGHT : undefined
  }

  get isLocked(): boolean {
    return this.isRestricted || this.props.addTo === 'pm' || !this.rights.update
  }

  /** Only a saved answer counts. */
  isDone({ id }: Instruction): boolean {
    return this.insList.some((one) => one.id === id && !isOpen(one))
  }

  async updateInstruction<Field extends keyof Instruction>(
    instruction: Instruction,
    field: Field,
    value: Instruction[Field],
  ): Promise<void> {
    if (this.mayChange(field)) await this.edits.save(instruction, field, { value })
  }

  async openCamera(instruction: Instruction): Promise<void> {
    const picture = await CameraService.openInAppCamera()
    if (picture) await this.uploadImage(instruction, 'result', picture)
  }

  /** Despite its name, it takes documents too. */
  async uploadImage(instruction: Instruction, field: FileField, file: File | string): Promise<void> {
    if (this.mayChange(field)) await this.edits.save(instruction, field, { file })
  }

  async openInsTypeModal(instruction?: Instruction): Promise<void> {
    const save = (form: InstructionForm) => this.addInstructionToParent(form, instruction)
    const given = { instruction, groups: this.groupNames, onSelectType: save, onBulkIns: this.addBulkIns }
    await openDialog(() => import('./InstructionType.vue'), given, {
      ignoresOutsideClick: true,
      size: instruction && 'lg',
    })
  }

  /** False when it was not saved. */
  async addInstructionToParent(form: InstructionForm, existing?: Instruction): Promise<boolean> {
    if (existing) return this.saveForm(existing, form)
    const [created] = await this.append([{ ...form, group: form.group || DEFAULT_GROUP, ...unanswered() }])
    return Boolean(created)
  }

  /** A check box for each line. Answers the lines that could not be added. */
  async addBulkIns(lines: string[]): Promise<string[]> {
    const titles = lines.map((line) => line.trim()).filter(Boolean)
    const created = await this.append(titles.map((title) => ({ title, type: 'checkbox', ...unanswered() })))
    return titles.filter((_, at) => !created[at])
  }

  async addChecklistAsInstructions(): Promise<void> {
    if (this.isPending('checklist')) return
    await this.latestResult(
      'checklist',
      selectChecklist().then((checklist) => checklist && this.copyFrom(checklist.uuid)),
    )
  }

  async cloneInstruction({ id, updated_at, ...source }: Instruction): Promise<void> {
    const clone = await this.create(`clone ${id}`, { ...source, order: Number(source.order ?? 0) + 1, ...unanswered() })
    // Put before its source, so that it sorts before any instruction that already has the same number.
    if (clone) this.setList(this.insList.flatMap((one) => (one.id === id ? [clone, one] : one)))
  }

  async deleteInstruction(instruction: Instruction): Promise<void> {
    const lines = [fill(LANG.WILL_BE_DELETED_PERMANENTLY, { name: instruction.title })]
    if (!(await askQuestion({ heading: LANG.DELETE_INSTRUCTION, lines, okLabel: LANG.DELETE, isDangerous: true })))
      return
    const reply = await this.sendWrite(`delete ${instruction.id}`, () =>
      InstructionService.deleteInstruction(instruction),
    )
    if (!reply) return
    this.edits.discard(instruction)
    this.setList(this.insList.filter(({ id }) => id !== instruction.id))
  }

  async updateGroupName({ name, members }: Group, newName: string): Promise<void> {
    if (newName !== name) await Promise.all(members.map((one) => this.updateInstruction(one, 'group', newName)))
  }

  async openAssetFieldSelector(instruction: Instruction): Promise<void> {
    const data = await openDialog(() => import('./AssetFieldDialog.vue'), { instruction })
    if (data !== undefined) await this.updateInstruction(instruction, 'data', data)
  }

  private mayChange(field: keyof Instruction): boolean {
    return field === 'result' ? !this.isLocked : this.rights.update
  }

  private async saveForm(shown: Instruction, form: InstructionForm): Promise<boolean> {
    const { id } = shown
    const changed = Object.entries(form).filter(([key, value]) => !isSameValue(value, shown[key as keyof Instruction]))
    const change: Partial<Instruction> = Object.fromEntries(changed)
    // Neither an answer nor an asset's field suits another type.
    if (change.type) Object.assign(change, { result: '', data: null })
    const reply = await this.sendWrite(`save ${id}`, () => InstructionService.updateInstruction({ id, ...change }))
    if (reply) this.merge(id, change)
    return Boolean(reply)
  }

  private async copyFrom(ref_uuid: string): Promise<void> {
    const reply = await InstructionService.getInstructions({ ref_uuid, ref_type: 'CL' })
    if (!isSuccess(reply) || !reply.data) return toast('error', LANG.NO_INSTRUCTIONS_EMPTY_CHECKLIST)
    const steps = groupsOf(reply.data).flatMap(({ members }) => members)
    await this.append(steps.map(({ id, uuid, _ID, _LABELS, created_at, updated_at, ...step }) => step))
  }

  /** Creates them side by side, numbered on from the list's size. Undefined stands for each that failed. */
  private async append(drafts: NewInstruction[]): Promise<(Instruction | undefined)[]> {
    const first = this.insList.length + 1
    const created = await Promise.all(
      drafts.map((draft, at) => this.create(`add ${at} ${draft.title}`, { ...draft, order: first + at })),
    )
    // Once one of them has failed, the list may have been read again, with the others.
    const isNew = (one: Instruction) => !this.insList.some(({ id }) => isSameId(id, one.id))
    this.setList([...this.insList, ...created.filter((one) => one !== undefined).filter(isNew)])
    return created
  }

  private async create(name: string, draft: NewInstruction): Promise<Instruction | undefined> {
    const { addTo, parent } = this.props
    return (await this.sendWrite(name, () => CREATE[addTo](draft, parent.uuid)))?.data
  }

  private merge(id: number, change: Partial<Instruction>): void {
    this.setList(this.insList.map((one) => (one.id === id ? { ...one, ...change } : one)))
  }

  private setList(list: Instruction[]): void {
    this.insList = list
    this.tellHost(list)
  }
}

const byUser = () => ({ created_by: readSession()?.id })

const unanswered = () => ({ result: '', ...byUser() })
