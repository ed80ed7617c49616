import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { containsList, parseListReply } from '@/common/http/reply'
import { addNames, globalCons } from '@/common/society/globalCons'

/** Loads the SAP codes into `globalCons.sapcode`, once. A failure is ignored, because lists work without them. */
export async function initSapCode(): Promise<void> {
  if (globalCons.sapcode) return
  const reply = await ignoreFailure(DataService.getRequest('societyUsersDetails'))
  if (!containsList(reply)) return
  const users = parseListReply<{ flat_no: string; sap_code?: string | null }>(reply).rows.filter(
    ({ sap_code }) => sap_code,
  )
  addNames(
    'sapcode',
    users.map(({ flat_no, sap_code }) => [flat_no, sap_code]),
  )
}
