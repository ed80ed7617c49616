import { DataService } from '@/common/http/DataService'
import { isList, rowsOf } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { flatCategories } from '@/admin/services/flatCategories'
import type { NewItem } from './billingItem'

/** New items of one section, each with a price for every category of units. */
export class NewItemsController extends Controller {
  sectionName = ''
  items: NewItem[] = []
  readingColumns: { name: string }[] = []

  async loadDropDown(): Promise<void> {
    this.sectionName = ''
    this.items = []
    const columns = this.read('columns', DataService.getRequest('readingColumnName'), { accepted: isList })
    await this.newest('categories', flatCategories.load())
    this.readingColumns = rowsOf<{ name: string }>(await columns).rows
  }

  addItem(): void {
    this.items.push(newItem())
  }

  addItemWithReading(): void {
    const [first] = this.readingColumns
    if (first) this.items.push({ ...newItem(), itemType: 1, columnName: first.name })
  }

  removeItem(index: number): void {
    this.items.splice(index, 1)
  }

  async addBillConfig(): Promise<boolean> {
    const body = this.items.map((item) => ({ ...item, section: this.sectionName }))
    return Boolean(await this.send('save', () => DataService.postRequest('addBillConfig', body)))
  }
}

const newItem = (): NewItem => ({
  section: '',
  name: '',
  itemType: 0,
  priceUnit: flatCategories.rows.map((category) => ({ ...category })),
})
