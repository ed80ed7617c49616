import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import { quietly } from '@/common/http/quietly'
import { rowsOf } from '@/common/http/reply'

/** A former owner, and from when on the unit was the next one's. */
export interface UnitSale {
  name?: string
  transfer_date?: string
}

/** Empty while the service doesn't tell. */
export const salesOf = async (unit: string): Promise<UnitSale[]> =>
  rowsOf<UnitSale>(await quietly(DataService.getRequest(at`getUsersTransferData/${unit}`))).rows
