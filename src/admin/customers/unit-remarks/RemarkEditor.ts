import { watch } from 'vue'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { isSuccess, parseListReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm } from '@/common/ui/inputs/checks'
import type { FieldsOf } from '@/common/ui/inputs/fields'
import type { Editor } from '@/admin/blocks/openEditor'
import type { UnitRemark } from './openUnitRemarks'
import { remarkCategories } from './remarkCategories'

/** The `id` is missing while the unit waits for approval. */
export interface RemarkedUnit {
  id?: number
  flat_no: string
}

interface RemarkForm {
  remark_category_id?: number
  remark?: string
}

/** Adds a remark to a unit. If the unit already has a remark in the chosen category, changes that one instead. */
export class RemarkEditor extends Controller implements Editor {
  form: RemarkForm
  private existingRemark?: UnitRemark
  private existingRemarkRequest?: Promise<void>

  constructor(
    private readonly unit: RemarkedUnit,
    private readonly editedRemark?: UnitRemark,
    private readonly onSaved?: () => unknown,
  ) {
    super()
    this.form = { remark_category_id: editedRemark?.category?.id, remark: editedRemark?.remark }
  }

  get heading(): string {
    return (this.editedRemark ?? this.existingRemark) ? LANG.UPDATE_UNIT_REMARKS : LANG.ADD_UNIT_REMARKS
  }

  get warning(): string | undefined {
    return this.existingRemark ? LANG.REMARKS_ALREADY_PRESENT_FOR_THIS_CATEGORY : remarkCategories.failure
  }

  get fields(): FieldsOf<RemarkForm> {
    const requiredMessage = LANG.FILL_ALL_THE_DETAILS
    const { choices } = remarkCategories
    return {
      remark_category_id: {
        type: 'choice',
        label: LANG.CATEGORY,
        required: requiredMessage,
        choices,
        disabled: Boolean(this.editedRemark),
      },
      remark: { type: 'lines', label: LANG.REMARKS, required: requiredMessage },
    }
  }

  override start(): void {
    if (!remarkCategories.rows.length) void remarkCategories.reload()
    this.onEnd(
      watch(
        () => this.form.remark_category_id,
        (category) => (this.existingRemarkRequest = this.previousRemark(category)),
      ),
    )
  }

  async save(): Promise<boolean> {
    const isValid = validateForm([
      [!this.editedRemark && !this.form.remark_category_id, LANG.FILL_ALL_THE_DETAILS, 'remark_category_id'],
      [!this.form.remark, LANG.FILL_ALL_THE_DETAILS, 'remark'],
    ])
    const sendRemark = () => {
      const storedRemark = this.editedRemark ?? this.existingRemark
      return storedRemark ? this.editUnitRemarks(storedRemark) : this.addUnitRemarks()
    }
    if (
      !isValid ||
      !(await this.sendWrite('save', sendRemark, {
        beforeRequest: this.ensureExistingRemarkLoaded,
        isRepeatable: true,
      }))
    )
      return false
    this.onSaved?.()
    return true
  }

  /** Looks again for a remark in this category, because a colleague may have stored one meanwhile. */
  private async ensureExistingRemarkLoaded(): Promise<void> {
    await this.existingRemarkRequest
    const isNewRemark = !this.editedRemark && !this.existingRemark
    if (isNewRemark) await this.previousRemark(this.form.remark_category_id)
  }

  private addUnitRemarks() {
    return DataService.postRequest('addunitremark', { flat_no: this.unit.flat_no, user_id: this.unit.id, ...this.form })
  }

  private editUnitRemarks({ id, flat_no, user_id }: UnitRemark) {
    return DataService.postRequest('editunitremarks', { remark: this.form.remark, id, flat_no, user_id })
  }

  private async previousRemark(remark_category_id?: number): Promise<void> {
    // Removes the previously chosen category's remark from the field. Text that was typed below it stays.
    const { remark = '' } = this.form
    const storedText = this.existingRemark?.remark ?? ''
    if (remark.startsWith(storedText)) this.form.remark = remark.slice(storedText.length).trimStart()
    this.existingRemark = undefined
    const request = DataService.postRequest('unitremarks', { flat_no: this.unit.flat_no, remark_category_id })
    const reply = await this.getResultIfLatest('previous', ignoreFailure(request))
    const [foundRemark] = isSuccess(reply) ? parseListReply<UnitRemark>(reply).rows : []
    if (!foundRemark) return
    this.existingRemark = foundRemark
    // Puts the typed text below the stored one, so that neither is lost. If the response to an earlier save was lost,
    // both texts may be equal. Then the text appears only once.
    this.form.remark = [...new Set([foundRemark.remark, this.form.remark])].filter(Boolean).join('\n')
  }
}
