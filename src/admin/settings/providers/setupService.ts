import { DataService } from '@/common/http/DataService'
import type { Flag } from '@/common/society/records'

/** A society's connection to an external service, or an entry in the catalogue of such services. */
export interface SetupRecord {
  /** Undefined in the catalogue. */
  id?: number
  /** The provider's name. */
  service: string
  /** Such as "VEHICLE_TAG". */
  type: string
  url?: string | null
  enable?: Flag
  /** JSON text with an object `credentials`. From `mastersetup`, the credentials have names but no values. */
  data?: string | null
}

export const setupService = {
  getCallSetup: () => DataService.getRequest('setup'),
  getCallSetupMerchants: () => DataService.getRequest('mastersetup'),
  saveSetup: (record: SetupRecord) => DataService.postRequest('setup', record),
}
