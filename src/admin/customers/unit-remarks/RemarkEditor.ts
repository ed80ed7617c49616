import { watch } from 'vue'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { isSuccess, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import type { FieldsOf } from '@/common/ui/inputs/fields'
import type { Editor } from '@/admin/blocks/openEditor'
import type { UnitRemark } from './openUnitRemarks'
import { remarkCategories } from './remarkCategories'

/** A unit that waits for approval has no id yet. */
export interface RemarkedUnit {
  id?: number
  flat_no: string
}

interface RemarkForm {
  remark_category_id?: number
  remark?: string
}

/** Adds a remark, or changes the one that the unit has under the category. */
export class RemarkEditor extends Controller implements Editor {
  form: RemarkForm
  /** What the unit turned out to have under the chosen category. */
  private found?: UnitRemark
  private lookUp?: Promise<void>

  constructor(
    private readonly unit: RemarkedUnit,
    private readonly given?: UnitRemark,
    private readonly saved?: () => unknown,
  ) {
    super()
    this.form = { remark_category_id: given?.category?.id, remark: given?.remark }
  }

  get heading(): string {
    return (this.given ?? this.found) ? LANG.UPDATE_UNIT_REMARKS : LANG.ADD_UNIT_REMARKS
  }

  get warning(): string | undefined {
    return this.found ? LANG.REMARKS_ALREADY_PRESENT_FOR_THIS_CATEGORY : remarkCategories.failure
  }

  get fields(): FieldsOf<RemarkForm> {
    const needed = LANG.FILL_ALL_THE_DETAILS
    const { choices } = remarkCategories
    return {
      remark_category_id: {
        type: 'choice',
        label: LANG.CATEGORY,
        required: needed,
        choices,
        disabled: Boolean(this.given),
      },
      remark: { type: 'lines', label: LANG.REMARKS, required: needed },
    }
  }

  override start(): void {
    if (!remarkCategories.rows.length) void remarkCategories.reload()
    this.onEnd(
      watch(
        () => this.form.remark_category_id,
        (category) => (this.lookUp = this.previousRemark(category)),
      ),
    )
  }

  async save(): Promise<boolean> {
    const isValid = validateForm([
      [!this.given && !this.form.remark_category_id, LANG.FILL_ALL_THE_DETAILS, 'remark_category_id'],
      [!this.form.remark, LANG.FILL_ALL_THE_DETAILS, 'remark'],
    ])
    const post = () => {
      const stored = this.given ?? this.found
      return stored ? this.editUnitRemarks(stored) : this.addUnitRemarks()
    }
    if (!isValid || !(await this.sendWrite('save', post, { beforeRequest: this.findStored, isRepeatable: true })))
      return false
    this.saved?.()
    return true
  }

  /** A second remark might be added beside the category's own, which a colleague may have stored by now. */
  private async findStored(): Promise<void> {
    await this.lookUp
    if (!this.given && !this.found) await this.previousRemark(this.form.remark_category_id)
  }

  private addUnitRemarks() {
    return DataService.postRequest('addunitremark', { flat_no: this.unit.flat_no, user_id: this.unit.id, ...this.form })
  }

  private editUnitRemarks({ id, flat_no, user_id }: UnitRemark) {
    return DataService.postRequest('editunitremarks', { remark: this.form.remark, id, flat_no, user_id })
  }

  private async previousRemark(remark_category_id?: number): Promise<void> {
    // The stored remark stays with its category. Only what was typed below it comes along.
    const { remark = '' } = this.form
    const stored = this.found?.remark ?? ''
    if (remark.startsWith(stored)) this.form.remark = remark.slice(stored.length).trimStart()
    this.found = undefined
    const request = DataService.postRequest('unitremarks', { flat_no: this.unit.flat_no, remark_category_id })
    const reply = await this.latestResult('previous', ignoreFailure(request))
    const [found] = isSuccess(reply) ? parseListReply<UnitRemark>(reply).rows : []
    if (!found) return
    this.found = found
    // What was typed already goes below the stored text, so that neither is lost. After a lost answer they are the same.
    this.form.remark = [...new Set([found.remark, this.form.remark])].filter(Boolean).join('\n')
  }
}
