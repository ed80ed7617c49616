import { subtractMonths } from '@/common/format/calendarDays'
import { distinguishEqualLabels } from '@/common/format/distinguishEqualLabels'
import { today } from '@/common/format/dates'
import { LANG } from '@/common/language/texts'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { validateForm } from '@/common/ui/inputs/checks'
import type { Answers, Fields } from '@/common/ui/inputs/fields'
import { createMaintenanceService } from '@/vantix/api/createService'
import { defineNewWindowRequest } from '@/vantix/api/windowRequests'
import { siteItems } from '../lookups/itemLists'
import { itemCategories } from '../lookups/lists'
import { warehouses } from '../lookups/warehouses'

const reportDownloads = createMaintenanceService({
  transactions: defineNewWindowRequest<object>('v3/itemtransactionreport', 'site_id'),
  summary: defineNewWindowRequest<object>('v3/inventory/warehouseitemsummary', 'site_id'),
})

const REPORT_TYPES = [
  { value: 'txn', label: LANG.ITEM_TRANSACTIONS },
  { value: 'summary', label: LANG.WAREHOUSE_ITEM_SUMMARY },
]

const createExportFields = () =>
  ({
    type: { type: 'choice', label: LANG.REPORT, choices: REPORT_TYPES, initialValue: 'txn' },
    warehouse: { type: 'choice', label: LANG.WAREHOUSE, choices: () => warehouses.choices },
    from: { type: 'date', label: LANG.FROM, required: true, initialValue: subtractMonths(today(), 1) },
    to: { type: 'date', label: LANG.TO, required: true, initialValue: today() },
    categories: {
      type: 'many',
      label: LANG.CATEGORIES,
      placeholder: LANG.SELECT_CATEGORIES,
      choices: () => itemCategories.rows.map(({ _ID, Name }) => ({ value: _ID, label: Name ?? '' })),
      isVisible: ({ type }) => type === 'txn',
    },
    items: {
      type: 'many',
      label: LANG.ITEMS,
      placeholder: LANG.SELECT_ITEMS,
      choices: () =>
        distinguishEqualLabels(
          siteItems.rows.map(({ _ID, Name, Category, 'Bar Code': barCode }) => ({
            value: _ID,
            label: Name ?? '',
            getDetail: () => [itemCategories.getName(Category), barCode].filter(Boolean).join(' · '),
          })),
        ),
      isVisible: ({ type, categories }) => type === 'txn' && !(categories as unknown[]).length,
    },
  }) satisfies Fields

export function exportItemsData(form: Answers<ReturnType<typeof createExportFields>>): boolean {
  const { type, warehouse, categories, items } = form
  if (!validateForm([[!warehouse, LANG.SELECT_WAREHOUSE, 'warehouse']])) return false
  const period = { from: `${form.from} 00:00:00`, to: `${form.to} 23:59:59` }
  const selection = categories.length ? { 'categories[]': categories } : { 'items[]': items }
  if (type === 'txn') reportDownloads.transactions({ view: 'export', warehouse, ...period, ...selection })
  else reportDownloads.summary({ warehouse_uuid: warehouse, ...period })
  return true
}

export function openExportDialog() {
  void siteItems.reload()
  return openPrompt({
    heading: LANG.EXPORT,
    fields: createExportFields(),
    okLabel: LANG.EXPORT,
    onSave: exportItemsData,
  })
}
