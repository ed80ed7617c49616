import { DataService } from '@/common/http/DataService'
import { quietly } from '@/common/http/quietly'
import { isList, rowsOf } from '@/common/http/reply'
import { addNames, globalCons } from '@/common/society/globalCons'

/** Fills `globalCons.sapcode`, once. A list can be read without the codes, so a failure only leaves them out. */
export async function initSapCode(): Promise<void> {
  if (globalCons.sapcode) return
  const reply = await quietly(DataService.getRequest('societyUsersDetails'))
  if (!isList(reply)) return
  const users = rowsOf<{ flat_no: string; sap_code?: string | null }>(reply).rows.filter(({ sap_code }) => sap_code)
  addNames(
    'sapcode',
    users.map(({ flat_no, sap_code }) => [flat_no, sap_code]),
  )
}
