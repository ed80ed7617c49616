import type { PageRules } from '@/common/http/request'
import { ownSessionQuery } from '@/common/http/sessionQuery'

/** In the administration app the session travels in the query, and each screen tells its own outcomes. */
export const httpRequestInterceptor: PageRules = { session: () => ({ query: ownSessionQuery() }) }
