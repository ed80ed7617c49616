import type { PageRequestSettings } from '@/common/http/request'
import { getPageSessionQuery } from '@/common/http/sessionQuery'

/** The administration app sends the session in the query. Its screens show their own messages about replies. */
export const httpRequestInterceptor: PageRequestSettings = {
  getSessionParameters: () => ({ query: getPageSessionQuery() }),
}
