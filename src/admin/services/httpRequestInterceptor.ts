import type { PageRequestSettings } from '@/common/http/request'
import { getOwnSessionQuery } from '@/common/http/sessionQuery'

/** In the administration app the session travels in the query, and each screen tells its own outcomes. */
export const httpRequestInterceptor: PageRequestSettings = {
  getSessionParameters: () => ({ query: getOwnSessionQuery() }),
}
