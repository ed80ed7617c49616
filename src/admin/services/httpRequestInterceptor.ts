import type { PageRequestSettings } from '@/common/http/request'
import { getPageSessionQuery } from '@/common/http/sessionQuery'

/** The administration app sends the session in the query. Messages about replies are shown by its screens. */
export const httpRequestInterceptor: PageRequestSettings = {
  getSessionParameters: () => ({ query: getPageSessionQuery() }),
}
