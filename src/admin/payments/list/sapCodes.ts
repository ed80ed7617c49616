import { DataService } from '@/common/http/DataService'
import { ignoreFailure } from '@/common/http/quietly'
import { containsList, parseListReply } from '@/common/http/reply'
import { addNames, globalCons } from '@/common/society/globalCons'

/** Fills `globalCons.sapcode`, once. A list can be read without the codes, so a failure only leaves them out. */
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
