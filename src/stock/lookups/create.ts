// Dialogs that add a missing choice without leaving the form. Each closes once its list has the new record.
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { sendFollowUpWrites } from '@/common/ui/dialogs/followUp'
import { CategoryService } from '@/vantix/api/CategoryService'
import { ReasonService, TaxService, UnitService } from '@/vantix/api/stockLookups'
import { askAndSave } from '@/vantix/frame/askAndStore'
import { createSequence } from '@/vantix/sequences/sequenceSetup'
import type { Category } from '@/vantix/records/node'
import { addVendor as vendorDialog } from '@/vantix/vendors/addVendor'
import { addWarehouse } from '../warehouses/addWarehouse'
import { itemCategories, measuringUnits, reasons, taxes, vendors } from './lists'
import { loadWarehouses } from './warehouses'

const text = (label: string) => ({ type: 'text', label, required: true }) as const

export const addReason = () =>
  askAndSave(
    { heading: LANG.NEW_REASON, fields: { Reason: text(LANG.REASON) } },
    ReasonService.addReason,
    reasons.reload,
  )

export const addUnit = () =>
  askAndSave(
    { heading: LANG.ADD_MEASURING_UNIT, fields: { Unit: text(LANG.MEASURING_UNIT) } },
    UnitService.addUnit,
    measuringUnits.reload,
  )

export function addTax() {
  const fields = { Rate: { type: 'amount', label: LANG.PRICE_RATE, required: true, min: 0 } } as const
  return askAndSave({ heading: LANG.ADD_TAX, fields }, ({ Rate }) => TaxService.addTax({ Rate: Rate! }), taxes.reload)
}

export const createWarehouse = () => addWarehouse(undefined, loadWarehouses)

export const addVendor = () => vendorDialog({ thenRead: vendors.reload })

/** Its items are numbered by a sequence of its own, so a category is answered only once that exists. */
export async function addCategory() {
  const fields = { Name: text(LANG.NAME), Description: { type: 'lines', label: LANG.DESCRIPTION } } as const
  let isNumbered = false
  const number = async ({ data }: ApiReply<Category>) => {
    const write = () => createSequence(data!.Name)
    isNumbered = await sendFollowUpWrites([{ write }], LANG.CATEGORY_WITHOUT_NUMBERS)
  }
  const question = { heading: LANG.ADD_CATEGORY, fields }
  const category = await askAndSave(question, CategoryService.addItemCategory, itemCategories.reload, number)
  return isNumbered ? category : undefined
}
