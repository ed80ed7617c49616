import { encodedPath } from '@/common/http/address'
import type { SessionRecord } from '@/common/session/sessionRecord'

/**
 * The paths to request while the app's files are still loading. `StartUpController` uses the replies later. The path
 * with the largest reply comes first, because a browser sends only six requests at a time.
 */
export const getStartRequestPaths = ({ societyId, role }: SessionRecord) => [
  'constantBySocietyAndUsers',
  'rights/all',
  encodedPath`society/${societyId}`,
  encodedPath`getSocietyConfig/${societyId}`,
  encodedPath`getBillType/${societyId}`,
  ...(role === 'admin'
    ? [encodedPath`getSocietyConfigurations/${societyId}`, encodedPath`${societyId}/userbilltype`]
    : []),
]
