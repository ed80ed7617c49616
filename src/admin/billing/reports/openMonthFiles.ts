// The files that the service creates for a billing month. Each opens in a new window.
import { withQuery } from '@/common/http/address'
import { openWithSession } from '@/common/http/openWithSession'
import { settings } from '@/common/settings'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUnitSelected, createMonthCheck, getYearMonthDigits, type MonthSelection } from './selection'

export const PREVIEW_PATH = 'v2/generatePreviewBillsByUsers'

export const validatePreview = (selection: MonthSelection) => validateForm([createMonthCheck(selection)])

export function getBillSummaryV2(selection: MonthSelection, report_type = 'Summary'): void {
  if (!validateForm([createMonthCheck(selection)])) return
  const path = report_type === 'Summary' ? 'getBillsByBillingMonthv2' : 'chargewiseduebybillingmonth'
  openWithSession(settings.SERVER_URL + path, {
    bill_type: selection.bill_type,
    flat_like: getUnitSelected(selection),
    bill_month: getYearMonthDigits(selection),
    export: 1,
  })
}

export const getBillPreviewURL = (selection: MonthSelection, path: string, isExport = false) =>
  withQuery(path, {
    billing_cycle: getYearMonthDigits(selection),
    unit_like: getUnitSelected(selection),
    export: isExport ? 1 : undefined,
    bill_type: selection.bill_type,
  })

const createPreviewOpener = (path: string) => (selection: MonthSelection) => {
  if (validatePreview(selection)) openWithSession(settings.SERVER_URL + getBillPreviewURL(selection, path, true))
}

/** Opens the bills that a bill run would create now. */
export const billPreviewV2 = createPreviewOpener(PREVIEW_PATH)

/** Opens the preview bills that the service has stored. `BulkPreviewController` lets the service create them. */
export const downloadPreview = createPreviewOpener('downloadpreview')
