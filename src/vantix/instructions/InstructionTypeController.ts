import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Instruction, InstructionType } from '../records/instruction'
import { DEFAULT_GROUP } from './instructionList'
import { RulesController } from './rules/RulesController'

export type InstructionForm = Pick<Instruction, 'title' | 'type' | 'group' | 'options'>

export interface InstructionTypeProps {
  /** Nothing for a new one. */
  instruction?: Instruction
  groups: readonly string[]
  /** Answers whether it was saved. */
  onSelectType: (form: InstructionForm) => Promise<boolean>
  /** Answers the lines that could not be added. */
  onBulkIns: (lines: string[]) => Promise<string[]>
}

/** What an option is called until it is named. */
export const optionName = (number: number) => fill(LANG.OPTION_NUMBER, { number })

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
    this.options = options?.length ? [...options] : [1, 2].map(optionName)
  }

  showTab(tab: this['tab']): void {
    this.tab = tab
    if (tab === 'rules') void this.rules?.reload()
  }

  async submit(): Promise<void> {
    await { info: this.addType, bulk: this.addBulkIns, rules: this.rules?.saveRule }[this.tab]?.()
  }

  addOptionField(): void {
    this.options.push(optionName(this.options.length + 1))
  }

  deleteOptionField(index: number): void {
    this.options.splice(index, 1)
  }

  async addType(): Promise<void> {
    const { title, type, group } = this
    const options = type === 'dropdown' ? this.options.map((option) => option.trim()) : undefined
    const isSound = validateForm([
      [!type, LANG.SELECT_TYPE_FIRST, 'type'],
      [options && options.length < 2, LANG.SELECT_DROPDOWN_OPTIONS, 'options'],
      [options?.includes(''), LANG.FILL_OR_REMOVE_FIELDS, 'options'],
    ])
    if (!isSound || !type || this.loading) return
    const saving = this.props.onSelectType({ title, type, group, ...(options && { options }) })
    if (await this.latestResult('save', saving)) this.close()
  }

  /** What could not be added stays in the field, so that a second try adds nothing twice. */
  async addBulkIns(): Promise<void> {
    if (this.loading) return
    const left = await this.latestResult('save', this.props.onBulkIns(this.bulkText.split('\n')))
    if (left?.length) this.bulkText = left.join('\n')
    else if (left) this.close()
  }
}
