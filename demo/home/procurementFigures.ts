// What the home's widgets ask about stock against its reorder levels.
import { sumAmounts } from '@/common/format/money'
import { success, type Call, type Routes, type Site } from '../core/route'
import { groupBy } from '../core/sample'
import { bySiteId, listNodes } from '../maintenance/handlers'
import { getSiteUuid } from '../maintenance/sites'
import { entriesOf } from '../stock/items'

/** Each item with its stock in the warehouse that is asked for, or else in all together. */
const itemsFor = ({ user, query }: Call, { graph }: Site) =>
  entriesOf(graph, getSiteUuid(user.societyId), query.warehouse_uuid)
    .filter(({ item }) => !query.category_uuid || item.Category === query.category_uuid)
    .map(({ item, stock, category }) => {
      const total = (key: string) => [key, sumAmounts(stock.map((record) => record[key]))]
      const levels = Object.fromEntries(['Stock', 'Reorder Level'].map(total))
      return { uuid: item.uuid, Name: item.Name, category: category[0]?.Name, stock: levels }
    })

export const procurementFigureRoutes: Routes = {
  'GET ppm/v3/category/item/siteid': listNodes('ITEM_CATEGORY', bySiteId),
  'GET ppm/v3/inventorysummary': (call, site) => {
    const items = itemsFor(call, site)
    const category_available = groupBy(items, ({ category }) => category).map(([category, own]) => ({
      category,
      available: sumAmounts(own.map(({ stock }) => stock.Stock)),
    }))
    return success({ items, category_available })
  },
}
