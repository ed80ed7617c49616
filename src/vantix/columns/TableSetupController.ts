import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { site } from '../frame/siteCaches'

export interface ShownColumn {
  name: string
  label: string
  editable: boolean
  sortable: boolean
  removable?: boolean
}

const createColumn = (name = ''): ShownColumn => ({ name, label: name, editable: true, sortable: true })

/** The columns that a table shows. The screen with the table creates this controller and renders `shownColumns`. */
export class TableSetupController extends Controller {
  shownColumns: ShownColumn[] = [{ ...createColumn('name'), label: LANG.NAME }]
  newColumn = createColumn()
  /** The form field that the person wants to add as a column. */
  chosenFieldKey?: string

  constructor(private readonly columnNames: readonly string[]) {
    super()
  }

  get hiddenColumnNames(): string[] {
    return this.columnNames.filter((name) => !this.isColumnShown(name))
  }

  get fieldChoices() {
    return Object.entries(site.allFields)
      .filter(([key, { name }]) => key === name && !this.columnNames.includes(key) && !this.isColumnShown(key))
      .map(([value, { name, type }]) => ({ value, label: `${name} --- (${type})` }))
  }

  get canShowColumn(): boolean {
    return Boolean(this.newColumn.name && this.newColumn.label.trim())
  }

  chooseColumn(name: string): void {
    Object.assign(this.newColumn, { name, label: name })
  }

  showColumn(): void {
    if (!this.canShowColumn) return
    this.shownColumns.push({ ...this.newColumn, removable: true })
    this.resetForm()
  }

  hideColumn({ name }: ShownColumn): void {
    this.shownColumns = this.shownColumns.filter((column) => column.name !== name || !column.removable)
    this.resetForm()
  }

  addExistingField(): void {
    if (this.chosenFieldKey) this.shownColumns.push({ ...createColumn(this.chosenFieldKey), removable: true })
    this.resetForm()
  }

  resetForm(): void {
    this.newColumn = createColumn()
    this.chosenFieldKey = undefined
  }

  private isColumnShown(name: string): boolean {
    return this.shownColumns.some((column) => column.name === name)
  }
}
