import { DataService } from '@/common/http/DataService'
import type { Flag } from '@/common/society/records'

/** A society's link to an outside service, or an entry of the catalogue of such services. */
export interface SetupRecord {
  /** None in the catalogue. */
  id?: number
  /** The provider's name. */
  service: string
  /** Such as "VEHICLE_TAG". */
  type: string
  url?: string | null
  enable?: Flag
  /** JSON text of `{ credentials }`. The catalogue gives only their names. */
  data?: string | null
}

export const setupService = {
  getCallSetup: () => DataService.getRequest('setup'),
  getCallSetupMerchants: () => DataService.getRequest('mastersetup'),
  saveSetup: (record: SetupRecord) => DataService.postRequest('setup', record),
}
