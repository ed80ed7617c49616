import { watch } from 'vue'
import { isSameId } from '@/common/format/lookupMaps'
import { isSuccess } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { getRights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { readSession } from '@/common/session/session'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { CameraService } from '@/common/ui/files/CameraService'
import { toast } from '@/common/toast'
import { InstructionService, type NewInstruction } from '../api/InstructionService'
import { isSameValue } from '../forms/fieldValues'
import { isOpen, type Instruction, type InstructionOwner } from '../records/instruction'
import { getInstructionEdits, type FileField, type InstructionEdits } from './InstructionEdits'
import { DEFAULT_GROUP, groupAndSortInstructions, getProgress, type Group } from './instructionList'
import type { InstructionForm } from './InstructionTypeController'
import { selectChecklist } from './selectChecklist'

export interface InstructionProps {
  addTo: 'pm' | 'wo' | 'cl'
  parent: { uuid: string; Status?: unknown }
  insList: readonly Instruction[]
  showChecklist?: boolean
  restriction?: { enable: boolean }
}

const CREATE_INSTRUCTION_BY_OWNER = {
  pm: (instruction: NewInstruction, pm_uuid: string) =>
    InstructionService.createInstructionWithPm({ ...instruction, pm_uuid }),
  wo: (instruction: NewInstruction, wo_uuid: string) =>
    InstructionService.createInstructionWithWo({ ...instruction, wo_uuid }),
  cl: (instruction: NewInstruction, cl_uuid: string) =>
    InstructionService.createInstructionWithChecklist({ ...instruction, cl_uuid }),
}

export class InstructionController extends Controller {
  readonly rights = getRights(readSession()?.permissions, 'PPM_IST')
  readonly edits: InstructionEdits
  isInBuildMode: boolean
  /** The stored instructions. This copy is updated immediately after each reply, but the props are updated later. */
  private insList: readonly Instruction[] = []

  constructor(
    private readonly props: InstructionProps,
    private readonly onListChanged: (list: Instruction[]) => void,
  ) {
    super()
    // The instructions of a checklist can only be edited, not answered.
    this.isInBuildMode = props.addTo === 'cl' && this.rights.update
    this.edits = getInstructionEdits(props.parent.uuid, props.addTo.toUpperCase() as InstructionOwner)
  }

  override start(): void {
    const copyListFromProps = (list: readonly Instruction[]) => (this.insList = list)
    this.onEnd(watch(() => this.props.insList, copyListFromProps, { immediate: true }))
    this.onEnd(this.edits.addListener(this.applyChange))
  }

  get groups(): Group[] {
    return groupAndSortInstructions(this.insList.map(this.edits.applyEdits))
  }

  get groupNames(): string[] {
    return this.groups.flatMap(({ name }) => name || [])
  }

  get progress() {
    return getProgress(this.insList)
  }

  get isRestricted(): boolean {
    const { parent, restriction, addTo } = this.props
    return parent.Status === 'COMPLETED' || Boolean(restriction?.enable) || addTo === 'cl'
  }

  /** Why the person can't answer the instructions (checklist questions) of a work order. */
  get lockReason(): string | undefined {
    const { parent, restriction, addTo } = this.props
    if (parent.Status === 'COMPLETED') return LANG.LOCKED_AS_COMPLETED
    if (restriction?.enable) return LANG.LOCKED_AS_LATE
    return addTo === 'wo' && !this.rights.update ? LANG.LOCKED_WITHOUT_RIGHT : undefined
  }

  get areAnswersLocked(): boolean {
    return this.isRestricted || this.props.addTo === 'pm' || !this.rights.update
  }

  /** Returns whether the service has accepted an answer to the instruction. */
  isDone({ id }: Instruction): boolean {
    return this.insList.some((one) => one.id === id && !isOpen(one))
  }

  async updateInstruction<Field extends keyof Instruction>(
    instruction: Instruction,
    field: Field,
    value: Instruction[Field],
  ): Promise<void> {
    if (this.canChange(field)) await this.edits.save(instruction, field, { value })
  }

  async openCamera(instruction: Instruction): Promise<void> {
    const picture = await CameraService.openInAppCamera()
    if (picture) await this.uploadImage(instruction, 'result', picture)
  }

  /** Uploads a picture or a document. */
  async uploadImage(instruction: Instruction, field: FileField, file: File | string): Promise<void> {
    if (this.canChange(field)) await this.edits.save(instruction, field, { file })
  }

  async openInsTypeModal(instruction?: Instruction): Promise<void> {
    const save = (form: InstructionForm) => this.addInstructionToParent(form, instruction)
    const dialogProps = { instruction, groups: this.groupNames, onSelectType: save, onBulkIns: this.addBulkIns }
    await openDialog(() => import('./InstructionType.vue'), dialogProps, {
      ignoresOutsideClick: true,
      size: instruction && 'lg',
    })
  }

  /** Adds the instruction, or saves the changes of an existing one. Returns whether the service accepted it. */
  async addInstructionToParent(form: InstructionForm, existing?: Instruction): Promise<boolean> {
    if (existing) return this.saveChangedFields(existing, form)
    const [created] = await this.addInstructions([
      { ...form, group: form.group || DEFAULT_GROUP, ...createInitialFields() },
    ])
    return Boolean(created)
  }

  /** Adds one instruction for each line, with a check box. Returns the lines that could not be added. */
  async addBulkIns(lines: string[]): Promise<string[]> {
    const titles = lines.map((line) => line.trim()).filter(Boolean)
    const created = await this.addInstructions(
      titles.map((title) => ({ title, type: 'checkbox', ...createInitialFields() })),
    )
    return titles.filter((_, at) => !created[at])
  }

  async addChecklistAsInstructions(): Promise<void> {
    if (this.isPending('checklist')) return
    await this.getResultIfLatest(
      'checklist',
      selectChecklist().then((checklist) => checklist && this.copyChecklistInstructions(checklist.uuid)),
    )
  }

  async cloneInstruction({ id, updated_at, ...source }: Instruction): Promise<void> {
    const clone = await this.createInstruction(`clone ${id}`, {
      ...source,
      order: Number(source.order ?? 0) + 1,
      ...createInitialFields(),
    })
    // The next instruction may have the same `order` as the clone. The clone must then come first in the list, so that
    // it is shown directly after the original.
    if (clone) this.setInstructions(this.insList.flatMap((one) => (one.id === id ? [clone, one] : one)))
  }

  async deleteInstruction(instruction: Instruction): Promise<void> {
    const lines = [insertValues(LANG.WILL_BE_DELETED_PERMANENTLY, { name: instruction.title })]
    if (!(await openPrompt({ heading: LANG.DELETE_INSTRUCTION, lines, okLabel: LANG.DELETE, isDangerous: true })))
      return
    const reply = await this.sendWrite(`delete ${instruction.id}`, () =>
      InstructionService.deleteInstruction(instruction),
    )
    if (!reply) return
    this.edits.discardFailedEdits(instruction)
    this.setInstructions(this.insList.filter(({ id }) => id !== instruction.id))
  }

  async updateGroupName({ name, instructions }: Group, newName: string): Promise<void> {
    if (newName !== name) await Promise.all(instructions.map((one) => this.updateInstruction(one, 'group', newName)))
  }

  async openAssetFieldSelector(instruction: Instruction): Promise<void> {
    const data = await openDialog(() => import('./AssetFieldDialog.vue'), { instruction })
    if (data !== undefined) await this.updateInstruction(instruction, 'data', data)
  }

  private canChange(field: keyof Instruction): boolean {
    return field === 'result' ? !this.areAnswersLocked : this.rights.update
  }

  private async saveChangedFields(instruction: Instruction, form: InstructionForm): Promise<boolean> {
    const { id } = instruction
    const changedEntries = Object.entries(form).filter(
      ([key, value]) => !isSameValue(value, instruction[key as keyof Instruction]),
    )
    const change: Partial<Instruction> = Object.fromEntries(changedEntries)
    // The answer and the linked asset field don't fit the new type.
    if (change.type) Object.assign(change, { result: '', data: null })
    const reply = await this.sendWrite(`save ${id}`, () => InstructionService.updateInstruction({ id, ...change }))
    if (reply) this.applyChange(id, change)
    return Boolean(reply)
  }

  private async copyChecklistInstructions(ref_uuid: string): Promise<void> {
    const reply = await InstructionService.getInstructions({ ref_uuid, ref_type: 'CL' })
    if (!isSuccess(reply) || !reply.data) return toast('error', LANG.NO_INSTRUCTIONS_EMPTY_CHECKLIST)
    const sortedInstructions = groupAndSortInstructions(reply.data).flatMap(({ instructions }) => instructions)
    await this.addInstructions(
      sortedInstructions.map(({ id, uuid, _ID, _LABELS, created_at, updated_at, ...draft }) => draft),
    )
  }

  /** Adds the instructions at the end, all at the same time. The result contains undefined for each one that failed. */
  private async addInstructions(drafts: NewInstruction[]): Promise<(Instruction | undefined)[]> {
    const firstOrder = this.insList.length + 1
    const created = await Promise.all(
      drafts.map((draft, at) =>
        this.createInstruction(`add ${at} ${draft.title}`, { ...draft, order: firstOrder + at }),
      ),
    )
    // If one request failed, the list may have been loaded again, with the instructions that the other requests
    // created.
    const isNotListed = (instruction: Instruction) => !this.insList.some(({ id }) => isSameId(id, instruction.id))
    this.setInstructions([...this.insList, ...created.filter((one) => one !== undefined).filter(isNotListed)])
    return created
  }

  private async createInstruction(name: string, draft: NewInstruction): Promise<Instruction | undefined> {
    const { addTo, parent } = this.props
    return (await this.sendWrite(name, () => CREATE_INSTRUCTION_BY_OWNER[addTo](draft, parent.uuid)))?.data
  }

  private applyChange(id: number, change: Partial<Instruction>): void {
    this.setInstructions(this.insList.map((one) => (one.id === id ? { ...one, ...change } : one)))
  }

  private setInstructions(list: Instruction[]): void {
    this.insList = list
    this.onListChanged(list)
  }
}

const getAuthor = () => ({ created_by: readSession()?.id })

const createInitialFields = () => ({ result: '', ...getAuthor() })
