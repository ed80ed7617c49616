import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { validateForm, type Check } from '@/common/ui/inputs/checks'
import { PMService } from '@/vantix/api/PMService'
import type { PMWithNames } from '@/vantix/records/pm'
import { PickList } from './PickList'

export const updateTypes = { append: LANG.APPEND, prepend: LANG.PREPEND, replace: LANG.REPLACE, remove: LANG.REMOVE }

const VIEWS = ['select-items', 'select-operation', 'select-fields', 'select-confirm'] as const

type View = (typeof VIEWS)[number]

const createField = (name: string) => ({
  name,
  col_name: name,
  update_type: '' as keyof typeof updateTypes | '',
  value: '',
  is_selected: false,
})

/** Changes the names and descriptions of many maintenance plans at once, or deletes the maintenance plans. */
export class UpdateItemsController extends Controller {
  view: View = 'select-items'
  operation: 'update' | 'delete' = 'update'
  readonly items = this.addController(new PickList<PMWithNames>(() => PMService.getAllPm()))
  readonly fields = { Name: createField('Name'), Description: createField('Description') }

  constructor(private readonly onUpdate: () => unknown) {
    super()
  }

  get views(): View[] {
    return VIEWS.filter((view) => view !== 'select-fields' || this.operation === 'update')
  }

  get selectedFields() {
    return Object.values(this.fields).filter(({ is_selected }) => is_selected)
  }

  selectAllFields(isSelected: boolean): void {
    for (const field of Object.values(this.fields)) field.is_selected = isSelected
  }

  setNextView(): void {
    if (validateForm(this.viewChecks)) this.changeView(1)
  }

  setBackView(): void {
    this.changeView(-1)
  }

  clearData(): void {
    this.items.setAllPicked(false)
    this.selectAllFields(false)
    this.view = 'select-items'
  }

  async onSubmit(): Promise<boolean> {
    const item_ids = this.items.pickedIds
    const sendUpdateOrDeletion = () =>
      this.operation === 'update'
        ? PMService.bulkUpdatePm({ item_ids, fields_update_config: this.fields })
        : PMService.bulkDeletePm({ item_ids })
    if (!(await this.sendWrite('run', sendUpdateOrDeletion))) return false
    this.clearData()
    this.onUpdate()
    return true
  }

  private changeView(offset: number): void {
    this.view = this.views[this.views.indexOf(this.view) + offset] ?? this.view
  }

  /** The service doesn't check the values. It would even accept an empty name for all chosen maintenance plans. */
  private get viewChecks(): Check[] {
    if (this.view === 'select-items') return [[!this.items.pickedIds.length, LANG.PICK_A_PM_FIRST]]
    if (this.view !== 'select-fields') return []
    return [
      [!this.selectedFields.length, LANG.PICK_A_FIELD_FIRST],
      ...this.selectedFields.flatMap(({ name, update_type, value }): Check[] => [
        [!update_type, LANG.CHOOSE_AN_ACTION, `${name} action`],
        [update_type !== 'remove' && !value.trim(), LANG.ENTER_A_VALUE, `${name} value`],
      ]),
    ]
  }
}
