import { quietly } from '@/common/http/quietly'
import { isSuccess } from '@/common/http/reply'
import { request } from '@/common/http/request'
import { sessionQuery } from '@/common/http/sessionQuery'
import { endSession, readSession } from '@/common/session/session'
import { settings } from '@/common/settings'
import { enter } from './enter'

/** Signs in with the stored record if the service still accepts it, and drops it if not. No reply changes nothing. */
export async function checkStoredSession(): Promise<void> {
  const record = readSession()
  if (!record) return endSession()

  const reply = await quietly(request('GET', `${settings.SERVER_URL}checklogin`, { query: sessionQuery(record) }))
  // Somebody may have signed in meanwhile, and the answer is not about that session.
  if (!reply || readSession()?.api_token !== record.api_token) return
  if (isSuccess(reply)) enter(record, 'stored')
  else endSession()
}
