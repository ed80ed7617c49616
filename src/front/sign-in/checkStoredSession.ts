import { withQuery } from '@/common/http/address'
import { ignoreFailure } from '@/common/http/quietly'
import { isSuccess } from '@/common/http/reply'
import { getSessionQuery } from '@/common/http/sessionQuery'
import { endSession, readSession } from '@/common/session/session'
import { requestMainApi } from '../page'
import { enter } from './enter'

/**
 * Signs in with the stored record if the service still accepts it, and drops it if not. Without a reply the record
 * stays, and `unchecked` says whether it signs in all the same.
 */
export async function checkStoredSession({ unchecked = false } = {}): Promise<void> {
  const record = readSession()
  if (!record) return endSession()

  const reply = await ignoreFailure(requestMainApi(withQuery('checklogin', getSessionQuery(record))))
  // Somebody may have signed in meanwhile, and the answer is not about that session.
  if (readSession()?.api_token !== record.api_token) return
  if (reply ? isSuccess(reply) : unchecked) enter(record, 'stored')
  else if (reply) endSession()
}
