// The files that the service makes of a billing month. Each opens in a window of its own.
import { withQuery } from '@/common/http/address'
import { openWithSession } from '@/common/http/openWithSession'
import { settings } from '@/common/settings'
import { validateForm } from '@/common/ui/inputs/checks'
import { getUnitSelected, createMonthCheck, getMonthDigits, type MonthSelection } from './selection'

export const PREVIEW_PATH = 'v2/generatePreviewBillsByUsers'

export const validatePreview = (selection: MonthSelection) => validateForm([createMonthCheck(selection)])

/** The month's bills; for any other type of report than "Summary", its dues charge by charge. */
export function getBillSummaryV2(selection: MonthSelection, report_type = 'Summary'): void {
  if (!validateForm([createMonthCheck(selection)])) return
  const path = report_type === 'Summary' ? 'getBillsByBillingMonthv2' : 'chargewiseduebybillingmonth'
  openWithSession(settings.SERVER_URL + path, {
    bill_type: selection.bill_type,
    flat_like: getUnitSelected(selection),
    bill_month: getMonthDigits(selection),
    export: 1,
  })
}

export const getBillPreviewURL = (selection: MonthSelection, path: string, isExport = false) =>
  withQuery(path, {
    billing_cycle: getMonthDigits(selection),
    unit_like: getUnitSelected(selection),
    export: isExport ? 1 : undefined,
    bill_type: selection.bill_type,
  })

const createPreviewOpener = (path: string) => (selection: MonthSelection) => {
  if (validatePreview(selection)) openWithSession(settings.SERVER_URL + getBillPreviewURL(selection, path, true))
}

/** The bills as a run would make them now. */
export const billPreviewV2 = createPreviewOpener(PREVIEW_PATH)

/** The previews that a bulk preview has stored. */
export const downloadPreview = createPreviewOpener('downloadpreview')
