import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { site } from '../frame/siteCaches'

export interface ChosenColumn {
  name: string
  label: string
  editable: boolean
  sortable: boolean
  removable?: boolean
}

const blankColumn = (name = ''): ChosenColumn => ({ name, label: name, editable: true, sortable: true })

/** Which of a table's columns are shown. The table's screen holds it, and draws `shown`. */
export class TableSetupController extends Controller {
  shown: ChosenColumn[] = [{ ...blankColumn('name'), label: LANG.NAME }]
  /** The column that is being added. */
  draft = blankColumn()
  /** The key of the form field that is to become a column. */
  chosenField?: string

  constructor(private readonly columns: readonly string[]) {
    super()
  }

  get hidden(): string[] {
    return this.columns.filter((name) => !this.isShown(name))
  }

  get fields() {
    return Object.entries(site.allFields)
      .filter(([key, { name }]) => key === name && !this.columns.includes(key) && !this.isShown(key))
      .map(([value, { name, type }]) => ({ value, label: `${name} --- (${type})` }))
  }

  get mayShow(): boolean {
    return Boolean(this.draft.name && this.draft.label.trim())
  }

  choose(name: string): void {
    Object.assign(this.draft, { name, label: name })
  }

  showColumn(): void {
    if (!this.mayShow) return
    this.shown.push({ ...this.draft, removable: true })
    this.clear()
  }

  hideColumn({ name }: ChosenColumn): void {
    this.shown = this.shown.filter((column) => column.name !== name || !column.removable)
    this.clear()
  }

  addExistingField(): void {
    if (this.chosenField) this.shown.push({ ...blankColumn(this.chosenField), removable: true })
    this.clear()
  }

  clear(): void {
    this.draft = blankColumn()
    this.chosenField = undefined
  }

  private isShown(name: string): boolean {
    return this.shown.some((column) => column.name === name)
  }
}
