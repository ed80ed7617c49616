// Dialogs that add a missing choice without leaving the form. Each answers the stored record, once its list has it.
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { ownSiteRecord } from '@/vantix/api/AuthService'
import { CategoryService } from '@/vantix/api/CategoryService'
import { CONTEXT } from '@/vantix/api/context'
import { ReasonService, TaxService, UnitService } from '@/vantix/api/stockLookups'
import { VendorService } from '@/vantix/api/VendorService'
import { askAndStore, Write } from '@/vantix/frame/askAndStore'
import type { Vendor } from '@/vantix/records/asset'
import { createSequence } from '@/vantix/sequences/sequenceSetup'
import { itemCategories, measuringUnits, reasons, taxes, vendors } from './lists'
import type { NodeList } from './NodeList'

async function into<Row>(list: NodeList<Row>, dialog: Promise<Row | undefined>): Promise<Row | undefined> {
  const record = await dialog
  if (record) await list.changed()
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
  const fields = { Rate: { type: 'number', label: LANG.RATE, needed: true, min: 0 } } as const
  return into(
    taxes,
    askAndStore({ heading: LANG.ADD_TAX, fields }, ({ Rate }) => TaxService.addTax({ Rate: Rate! })),
  )
}

export function addVendor() {
  const store = ({ Name }: { Name: string }): Promise<ApiReply<Vendor>> =>
    VendorService.addVendorV2({ Name, ...CONTEXT.created_by(), site_uuid: ownSiteRecord.get()?.uuid })
  return into(vendors, askAndStore({ heading: LANG.ADD_VENDOR, fields: { Name: text(LANG.NAME) } }, store))
}

/** Its items are numbered by a sequence of its own, so a category is answered only once that exists. */
export async function addCategory() {
  const fields = { Name: text(LANG.NAME), Description: { type: 'lines', label: LANG.DESCRIPTION } } as const
  const dialog = askAndStore({ heading: LANG.ADD_CATEGORY, fields }, CategoryService.addItemCategory)
  const category = await into(itemCategories, dialog)
  return category && (await new Write().run(() => createSequence(category.Name))) ? category : undefined
}
