// Dialogs that add a missing choice without leaving the form. Each answers the stored record, once its list has it.
import { LANG } from '@/common/language/texts'
import { followUp } from '@/common/ui/dialogs/followUp'
import { CategoryService } from '@/vantix/api/CategoryService'
import { ReasonService, TaxService, UnitService } from '@/vantix/api/stockLookups'
import { askAndStore, Write } from '@/vantix/frame/askAndStore'
import { createSequence } from '@/vantix/sequences/sequenceSetup'
import { addVendor as vendorDialog } from '@/vantix/vendors/addVendor'
import { itemCategories, measuringUnits, reasons, taxes, vendors } from './lists'
import type { NodeList } from './NodeList'

async function into<Row>(list: NodeList<Row>, dialog: Promise<Row | undefined>): Promise<Row | undefined> {
  const record = await dialog
  if (record) await list.reload()
  return record
}

const text = (label: string) => ({ type: 'text', label, needed: true }) as const

export const addReason = () =>
  into(
    reasons,
    askAndStore({ heading: LANG.NEW_REASON, fields: { Reason: text(LANG.REASON) } }, ReasonService.addReason),
  )

export const addUnit = () =>
  into(measuringUnits, askAndStore({ heading: LANG.ADD_UNIT, fields: { Unit: text(LANG.UNIT) } }, UnitService.addUnit))

export function addTax() {
  const fields = { Rate: { type: 'amount', label: LANG.RATE, needed: true, min: 0 } } as const
  return into(
    taxes,
    askAndStore({ heading: LANG.ADD_TAX, fields }, ({ Rate }) => TaxService.addTax({ Rate: Rate! })),
  )
}

export const addVendor = () => into(vendors, vendorDialog())

/** Its items are numbered by a sequence of its own, so a category is answered only once that exists. */
export async function addCategory() {
  const fields = { Name: text(LANG.NAME), Description: { type: 'lines', label: LANG.DESCRIPTION } } as const
  const dialog = askAndStore({ heading: LANG.ADD_CATEGORY, fields }, CategoryService.addItemCategory)
  const category = await into(itemCategories, dialog)
  if (!category) return undefined
  const write = () => new Write().run(() => createSequence(category.Name))
  return (await followUp([{ write }], LANG.CATEGORY_WITHOUT_NUMBERS)) ? category : undefined
}
