import type { PageRequestSettings } from '@/common/http/request'
import { getPageSessionQuery } from '@/common/http/sessionQuery'

/**
 * The administration app sends the session in the query. `showReplyMessage` is not set, because the screens of this app
 * show the messages of replies themselves.
 */
export const httpRequestInterceptor: PageRequestSettings = {
  getSessionOptions: () => ({ query: getPageSessionQuery() }),
}
