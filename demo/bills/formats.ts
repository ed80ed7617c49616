import { readMarkup } from '../../scripts/includes.ts'
import { LAKEVIEW } from '../accounts/people'

const readFormat = (path: string) => readMarkup(`src/admin/documents/formats/${path}.html`)

/** One of the five sample bill formats that are offered when a society sets up its billing. */
export const readSampleFormat = (number: number) => readFormat(`samples/bill-formate-${number}`)

const SOCIETY_FORMATS: Record<string, string> = {
  [`bill/bill-${LAKEVIEW}`]: 'bill/bill-2',
  [`payment/receipt-${LAKEVIEW}`]: 'payment/receipt',
}

/** Lakeview has its own formats for bills and receipts. Real deployments can also add such files for a society. */
export function readSocietyFormat(path: string) {
  const formatPath = SOCIETY_FORMATS[path.match(/^\/admin\/static\/shared\/view\/(.+)\.html$/)?.[1] ?? '']
  return formatPath && readFormat(formatPath)
}
