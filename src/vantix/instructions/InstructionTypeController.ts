import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Instruction, InstructionType } from '../records/instruction'
import { DEFAULT_GROUP } from './instructionList'
import { RulesController } from './rules/RulesController'

export type InstructionForm = Pick<Instruction, 'title' | 'type' | 'group' | 'options'>

export interface InstructionTypeProps {
  /** Undefined for a new instruction. */
  instruction?: Instruction
  groups: readonly string[]
  /** Returns whether the instruction was saved. */
  onSelectType: (form: InstructionForm) => Promise<boolean>
  /** Returns the lines that could not be added. */
  onBulkIns: (lines: string[]) => Promise<string[]>
}

export const getDefaultOptionName = (number: number) => insertValues(LANG.OPTION_NUMBER, { number })

export class InstructionTypeController extends Controller {
  tab: 'info' | 'bulk' | 'rules' = 'info'
  /** Only a stored instruction can have rules. */
  readonly rules?: RulesController
  title: string
  type?: InstructionType
  group?: string
  options: string[]
  bulkText = ''

  constructor(
    private readonly props: InstructionTypeProps,
    private readonly close: () => void,
  ) {
    super()
    const { title, type, group, options } = props.instruction ?? { group: DEFAULT_GROUP }
    this.rules = props.instruction && this.addController(new RulesController(props.instruction))
    this.title = title ?? ''
    this.type = type
    this.group = group
    this.options = options?.length ? [...options] : [1, 2].map(getDefaultOptionName)
  }

  showTab(tab: this['tab']): void {
    this.tab = tab
    if (tab === 'rules') void this.rules?.reload()
  }

  async submit(): Promise<void> {
    await { info: this.addType, bulk: this.addBulkIns, rules: this.rules?.saveRule }[this.tab]?.()
  }

  addOptionField(): void {
    this.options.push(getDefaultOptionName(this.options.length + 1))
  }

  deleteOptionField(index: number): void {
    this.options.splice(index, 1)
  }

  /** Saves a new instruction, or the changes of an existing one. */
  async addType(): Promise<void> {
    const { title, type, group } = this
    const options = type === 'dropdown' ? this.options.map((option) => option.trim()) : undefined
    const isValid = validateForm([
      [!type, LANG.SELECT_TYPE_FIRST, 'type'],
      [options && options.length < 2, LANG.SELECT_DROPDOWN_OPTIONS, 'options'],
      [options?.includes(''), LANG.FILL_OR_REMOVE_FIELDS, 'options'],
    ])
    if (!isValid || !type || this.loading) return
    const pendingSave = this.props.onSelectType({ title, type, group, ...(options && { options }) })
    if (await this.getResultIfLatest('save', pendingSave)) this.close()
  }

  /** Lines that could not be added stay in the field, so that a second try adds only those. */
  async addBulkIns(): Promise<void> {
    if (this.loading) return
    const failedLines = await this.getResultIfLatest('save', this.props.onBulkIns(this.bulkText.split('\n')))
    if (failedLines?.length) this.bulkText = failedLines.join('\n')
    else if (failedLines) this.close()
  }
}
