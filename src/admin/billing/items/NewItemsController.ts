import { DataService } from '@/common/http/DataService'
import { containsList, parseListReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { flatCategories } from '@/admin/services/flatCategories'
import type { NewItem } from './billingItem'

/** The form for new billing items, all in the same group (`section`). Each item has a price for every unit category. */
export class NewItemsController extends Controller {
  sectionName = ''
  items: NewItem[] = []
  readingColumns: { name: string }[] = []

  async loadDropDown(): Promise<void> {
    this.sectionName = ''
    this.items = []
    const columnsRequest = this.getAcceptedReply('columns', DataService.getRequest('readingColumnName'), {
      isAccepted: containsList,
    })
    await this.getResultIfLatest('categories', flatCategories.load())
    this.readingColumns = parseListReply<{ name: string }>(await columnsRequest).rows
  }

  addItem(): void {
    this.items.push(createNewItem())
  }

  addItemWithReading(): void {
    const [firstColumn] = this.readingColumns
    if (firstColumn) this.items.push({ ...createNewItem(), itemType: 1, columnName: firstColumn.name })
  }

  removeItem(index: number): void {
    this.items.splice(index, 1)
  }

  async addBillConfig(): Promise<boolean> {
    const body = this.items.map((item) => ({ ...item, section: this.sectionName }))
    return Boolean(await this.sendWrite('save', () => DataService.postRequest('addBillConfig', body)))
  }
}

const createNewItem = (): NewItem => ({
  section: '',
  name: '',
  itemType: 0,
  priceUnit: flatCategories.rows.map((category) => ({ ...category })),
})
