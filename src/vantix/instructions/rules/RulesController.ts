import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { WholeList } from '@/common/ui/lists/WholeList'
import { IRulesService } from '@/vantix/api/IRulesService'
import type { Instruction, InstructionRule } from '@/vantix/records/instruction'
import { needsValue } from './conditions'

type RuleForm = Omit<InstructionRule, 'id' | 'type'> & { id?: number }

const createEmptyRule = (): RuleForm => ({ name: '', condition: '', value: '' })

/**
 * The rules that check the answers to one instruction. They belong to the site, and several instructions can share one.
 */
export class RulesController extends Controller {
  readonly linkedRules = this.addController(new WholeList(() => this.loadLinkedRules()))
  readonly rulesOfSameType = this.addController(
    new WholeList(() => IRulesService.getByType({ type: this.instruction.type })),
  )
  /** The rule in the form. This is a copy, so that the list still shows the stored rule. */
  rule = createEmptyRule()
  /** The rule in the form as it was before the person changed it. */
  private originalRule = createEmptyRule()
  chosenRuleId?: number

  constructor(readonly instruction: Pick<Instruction, 'id' | 'type'>) {
    super()
  }

  get ruleChoices() {
    const linkedIds = new Set(this.linkedRules.allRows.map(({ id }) => id))
    return this.rulesOfSameType.allRows
      .filter(({ id }) => !linkedIds.has(id))
      .map(({ id, name }) => ({ value: id, label: name }))
  }

  async reload(): Promise<void> {
    await Promise.all([this.linkedRules.reload(), this.rulesOfSameType.reload()])
  }

  clearRuleObj(rule?: InstructionRule): void {
    this.originalRule = rule ?? createEmptyRule()
    this.rule = { ...this.originalRule }
  }

  get isRuleChanged(): boolean {
    const fields = ['name', 'condition', 'compare', 'description'] as const
    return fields.some((field) => (this.rule[field] ?? '') !== (this.originalRule[field] ?? ''))
  }

  async saveRule(): Promise<void> {
    const { id, name, condition, compare } = this.rule
    const isValid = validateForm([
      [!name, LANG.RULE_FIELDS_MANDATORY, 'name'],
      [!condition, LANG.RULE_FIELDS_MANDATORY, 'condition'],
      [needsValue(condition) && !String(compare ?? ''), LANG.RULE_FIELDS_MANDATORY, 'compare'],
    ])
    if (!isValid) return
    const rule = { ...this.rule, type: this.instruction.type, instruction_id: this.instruction.id }
    const sendRule = () => (id ? IRulesService.update({ ...rule, id }) : IRulesService.create(rule))
    if (!(await this.sendWrite('save', sendRule))) return
    this.clearRuleObj()
    await this.reload()
  }

  async associateRule(): Promise<void> {
    if (this.chosenRuleId && (await this.sendLinkChangeAndReload(IRulesService.associate, this.chosenRuleId)))
      this.chosenRuleId = undefined
  }

  async dissociateRule({ id }: InstructionRule): Promise<void> {
    await this.sendLinkChangeAndReload(IRulesService.dissociate, id)
  }

  private async sendLinkChangeAndReload(sendLinkChange: typeof IRulesService.associate, id: number): Promise<boolean> {
    const reply = await this.sendWrite(`link ${id}`, () => sendLinkChange({ id, instruction_id: this.instruction.id }))
    if (reply) await this.linkedRules.reload()
    return Boolean(reply)
  }

  private async loadLinkedRules() {
    const reply = await IRulesService.getByInstruction(this.instruction)
    const [entry] = parseListReply<{ rules?: InstructionRule[] }>(reply).rows
    return containsList(reply) ? (entry?.rules ?? []) : { ...reply, status: 'error' as const, data: undefined }
  }
}
