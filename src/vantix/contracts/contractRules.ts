import { getYMD } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import type { Contract } from '../records/contract'
import { removeIdentity, type Period } from '../records/node'
import type { Links } from '../renewables/renewable'

/** How a contract names its asset and its vendor. */
export const partiesOf = ({ asset, vendor }: Links) => ({
  asset_uuid: asset?.uuid,
  Asset: asset?.Name ?? '',
  vendor_uuid: vendor?.uuid,
  Vendor: vendor?.Name ?? '',
})

/** The 29th of February becomes the 28th. */
const aYearLater = (day?: string) =>
  getYMD(day)
    .replace(/^\d+/, (year) => String(Number(year) + 1))
    .replace('-02-29', '-02-28')

export const nextPeriod = ({ From, To }: Pick<Contract, 'From' | 'To'>): Period => ({
  from: aYearLater(From),
  to: aYearLater(To),
})

/** The renewed contract. Where its `links` could not be read, it keeps the parties that the old one names. */
export const successorOf = (contract: Contract, { from, to }: Period, links?: Links) => ({
  ...removeIdentity(contract),
  ...(links && partiesOf(links)),
  Status: 'ACTIVE',
  From: from,
  To: to,
})

export const dayText = (day?: string) => formatDate(day, 'DD MMM YYYY') || '–'
