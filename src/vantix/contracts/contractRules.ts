import { getYMD } from '@/common/format/calendarDays'
import { formatDate } from '@/common/format/dates'
import type { Contract } from '../records/contract'
import { copyWithoutSystemFields, type Period } from '../records/node'
import type { LinkedRecords } from '../renewables/renewable'

export const createAssetAndVendorFields = ({ asset, vendor }: LinkedRecords) => ({
  asset_uuid: asset?.uuid,
  Asset: asset?.Name ?? '',
  vendor_uuid: vendor?.uuid,
  Vendor: vendor?.Name ?? '',
})

/** 29 February becomes 28 February of the next year. */
const addYear = (day?: string) =>
  getYMD(day)
    .replace(/^\d+/, (year) => String(Number(year) + 1))
    .replace('-02-29', '-02-28')

export const getPeriodOneYearLater = ({ From, To }: Pick<Contract, 'From' | 'To'>): Period => ({
  from: addYear(From),
  to: addYear(To),
})

/** Creates the contract that follows `contract`. Without `linkedRecords`, it refers to the same asset and vendor. */
export const createRenewedContract = (contract: Contract, { from, to }: Period, linkedRecords?: LinkedRecords) => ({
  ...copyWithoutSystemFields(contract),
  ...(linkedRecords && createAssetAndVendorFields(linkedRecords)),
  Status: 'ACTIVE',
  From: from,
  To: to,
})

export const formatDayOrDash = (day?: string) => formatDate(day, 'DD MMM YYYY') || '–'
