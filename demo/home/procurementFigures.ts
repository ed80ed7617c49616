// Data for the home's widgets that compare the stock with its reorder levels.
import { sumAmounts } from '@/common/format/money'
import { success, type Call, type Routes, type Site } from '../core/route'
import { groupBy } from '../core/sampleHelpers'
import { bySiteId, listNodes } from '../maintenance/handlers'
import { getSiteUuid } from '../maintenance/sites'
import { getItemEntries } from '../stock/items'

/** The items with their stock in the requested warehouse. Without one, the stock of all warehouses is added up. */
const getItemsWithStock = ({ user, query }: Call, { graph }: Site) =>
  getItemEntries(graph, getSiteUuid(user.societyId), query.warehouse_uuid)
    .filter(({ item }) => !query.category_uuid || item.Category === query.category_uuid)
    .map(({ item, stock, category }) => {
      const toTotal = (key: string) => [key, sumAmounts(stock.map((record) => record[key]))]
      const levels = Object.fromEntries(['Stock', 'Reorder Level'].map(toTotal))
      return { uuid: item.uuid, Name: item.Name, category: category[0]?.Name, stock: levels }
    })

export const procurementFigureRoutes: Routes = {
  'GET ppm/v3/category/item/siteid': listNodes('ITEM_CATEGORY', bySiteId),
  'GET ppm/v3/inventorysummary': (call, site) => {
    const items = getItemsWithStock(call, site)
    const category_available = groupBy(items, ({ category }) => category).map(([category, categoryItems]) => ({
      category,
      available: sumAmounts(categoryItems.map(({ stock }) => stock.Stock)),
    }))
    return success({ items, category_available })
  },
}
