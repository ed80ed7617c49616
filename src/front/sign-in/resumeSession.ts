import { withQuery } from '@/common/http/address'
import { ignoreFailure } from '@/common/http/ignoreFailure'
import { isSuccess } from '@/common/http/reply'
import { getSessionQuery } from '@/common/http/sessionQuery'
import { endSession, readSession } from '@/common/session/session'
import { requestMainApi } from '../page'
import { enterApp } from './enterApp'

/**
 * Asks the service whether it still accepts the stored session. If it does, the person's app opens. If not, the session
 * is deleted. Without a reply the session is kept, and `entersAppWithoutReply` decides whether the app opens.
 */
export async function resumeSession({ entersAppWithoutReply = false } = {}): Promise<void> {
  const record = readSession()
  if (!record) return endSession()

  const reply = await ignoreFailure(requestMainApi(withQuery('checklogin', getSessionQuery(record))))
  // If somebody has signed in meanwhile, the reply is about the old session, so ignore it.
  if (readSession()?.api_token !== record.api_token) return
  if (reply ? isSuccess(reply) : entersAppWithoutReply) enterApp(record, 'stored')
  else if (reply) endSession()
}
