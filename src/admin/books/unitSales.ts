import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { parseListReply } from '@/common/http/reply'

/** A former owner of a unit, and the date on which the next owner took over. */
export interface UnitSale {
  name?: string
  transfer_date?: string
}

/** Returns an empty list if the request fails. */
export const loadUnitSales = async (unit: string): Promise<UnitSale[]> =>
  parseListReply<UnitSale>(await ignoreFailure(DataService.getRequest(encodedPath`getUsersTransferData/${unit}`))).rows
