import { containsList, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import { WholeList } from '@/common/ui/lists/WholeList'
import { IRulesService } from '@/vantix/api/IRulesService'
import type { Instruction, InstructionRule } from '@/vantix/records/instruction'
import { takesValue } from './conditions'

type RuleForm = Omit<InstructionRule, 'id' | 'type'> & { id?: number }

const blankRule = (): RuleForm => ({ name: '', condition: '', value: '' })

/** The rules that the answers to one stored instruction should meet. Rules belong to the site, links to the instruction. */
export class RulesController extends Controller {
  readonly linked = this.addController(new WholeList(() => this.readLinked()))
  readonly ofSite = this.addController(new WholeList(() => IRulesService.getByType({ type: this.instruction.type })))
  /** In the editor. A copy, so that the list shows what is stored. */
  rule = blankRule()
  /** The id of the site's rule that is to be linked. */
  chosen?: number

  constructor(readonly instruction: Pick<Instruction, 'id' | 'type'>) {
    super()
  }

  get choices() {
    const linked = new Set(this.linked.allRows.map(({ id }) => id))
    return this.ofSite.allRows.filter(({ id }) => !linked.has(id)).map(({ id, name }) => ({ value: id, label: name }))
  }

  async reload(): Promise<void> {
    await Promise.all([this.linked.reload(), this.ofSite.reload()])
  }

  clearRuleObj(rule?: InstructionRule): void {
    this.rule = rule ? { ...rule } : blankRule()
  }

  async saveRule(): Promise<void> {
    const { id, name, condition, compare } = this.rule
    const isSound = validateForm([
      [!name, LANG.RULE_FIELDS_MANDATORY, 'name'],
      [!condition, LANG.RULE_FIELDS_MANDATORY, 'condition'],
      [takesValue(condition) && !String(compare ?? ''), LANG.RULE_FIELDS_MANDATORY, 'compare'],
    ])
    if (!isSound) return
    const rule = { ...this.rule, type: this.instruction.type, instruction_id: this.instruction.id }
    const save = () => (id ? IRulesService.update({ ...rule, id }) : IRulesService.create(rule))
    if (!(await this.sendWrite('save', save))) return
    this.clearRuleObj()
    await this.reload()
  }

  async associateRule(): Promise<void> {
    if (this.chosen && (await this.changeLink(IRulesService.associate, this.chosen))) this.chosen = undefined
  }

  async dissociateRule({ id }: InstructionRule): Promise<void> {
    await this.changeLink(IRulesService.dissociate, id)
  }

  private async changeLink(call: typeof IRulesService.associate, id: number): Promise<boolean> {
    const reply = await this.sendWrite(`link ${id}`, () => call({ id, instruction_id: this.instruction.id }))
    if (reply) await this.linked.reload()
    return Boolean(reply)
  }

  private async readLinked() {
    const reply = await IRulesService.getByInstruction(this.instruction)
    const [entry] = parseListReply<{ rules?: InstructionRule[] }>(reply).rows
    return containsList(reply) ? (entry?.rules ?? []) : { ...reply, status: 'error' as const, data: undefined }
  }
}
