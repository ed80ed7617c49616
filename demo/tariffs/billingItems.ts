/*
 * Keeps each site's billing items and their prices per unit category, and serves the routes that
 * list, change and remove them. The sample prices are derived from the items, and a price points
 * to its item through `billing_item_id`. Adding a bill configuration writes to both lists in one
 * request.
 */
import type { BillingItem, NewItem, PriceUnit } from '@/admin/billing/items/billingItem'
import { createCrudHandlers } from '../core/crudHandlers'
import { success, type Routes } from '../core/route'
import { nextId } from '../core/sampleHelpers'
import { perSite } from '../core/perSite'

const getBillingItems = perSite((): BillingItem[] => [
  { id: 1, name: 'Common Area Upkeep', section: 'Maintenance', column_name: null, tax: '18.00' },
  { id: 2, name: 'Lift Service', section: 'Maintenance', column_name: null, tax: null },
  { id: 3, name: 'Grid Power', section: 'Electricity', column_name: 'grid', tax: '0.00' },
])

/**
 * The id is built from the item and the category's position, so item 2 has prices 200, 201 and so
 * on. Items with a reading column cost 7.85 per kWh, the others 400, 550, 700 and so on per month.
 */
const getPrices = perSite((site): PriceUnit[] =>
  getBillingItems(site).flatMap((item) =>
    site.society.unitCategories.map(({ id }, n) => ({
      id: item.id * 100 + n,
      billing_item_id: item.id,
      flat_category_id: id,
      ...(item.column_name ? { unit: 'kWh', price: '7.85' } : { unit: 'month', price: 400 + 150 * n }),
    })),
  ),
)

const itemHandlers = createCrudHandlers(getBillingItems, { name: 'billing item' })
const priceHandlers = createCrudHandlers(getPrices, { name: 'price', filters: { item: 'billing_item_id' } })

export const billingItemRoutes: Routes = {
  'GET main/billingItemList': itemHandlers.list('bare'),
  'PUT main/updatebillingItem': itemHandlers.update,
  'DELETE main/delateBillingItem/:id': itemHandlers.remove,
  'GET main/priceUnit/:item': priceHandlers.list('bare'),
  'PUT main/updatepriceUnit': priceHandlers.update,
  'DELETE main/delatePriceUnit/:id': priceHandlers.remove,
  'GET main/readingColumnName': () => [{ name: 'grid' }, { name: 'dg' }],
  'POST main/addBillConfig': ({ body }, site) => {
    // Both lists are fetched before anything is added. Sample prices come from the items, so a
    // price list first built after the push would also contain sample prices for the new item.
    const [allItems, allPrices] = [getBillingItems(site), getPrices(site)]
    for (const { name, section, columnName, priceUnit } of Object.values(body) as NewItem[]) {
      // The id is taken inside the loop, after the previous item was added, so that several items
      // in one request get different ids.
      const billing_item_id = nextId(allItems)
      allItems.push({ id: billing_item_id, name, section, column_name: columnName })
      // The `id` in `priceUnit` is that of the unit category; the price gets its own.
      for (const { id, unit, price } of priceUnit)
        allPrices.push({ id: nextId(allPrices), billing_item_id, flat_category_id: id, unit, price })
    }
    return success(undefined, 'The billing items have been added.')
  },
}
