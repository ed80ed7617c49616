import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { parseListReply } from '@/common/http/reply'

/** A former owner, and from when on the unit was the next one's. */
export interface UnitSale {
  name?: string
  transfer_date?: string
}

/** Empty while the service doesn't tell. */
export const loadUnitSales = async (unit: string): Promise<UnitSale[]> =>
  parseListReply<UnitSale>(await ignoreFailure(DataService.getRequest(encodedPath`getUsersTransferData/${unit}`))).rows
