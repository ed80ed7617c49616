import { encodedPath } from '@/common/http/address'
import type { SessionRecord } from '@/common/session/sessionRecord'

/**
 * The requests that `StartUpController` will send. The largest comes first, because a browser sends only six at a time.
 */
export const getStartRequests = ({ societyId, role }: SessionRecord) => [
  'constantBySocietyAndUsers',
  'rights/all',
  encodedPath`society/${societyId}`,
  encodedPath`getSocietyConfig/${societyId}`,
  encodedPath`getBillType/${societyId}`,
  ...(role === 'admin'
    ? [encodedPath`getSocietyConfigurations/${societyId}`, encodedPath`${societyId}/userbilltype`]
    : []),
]
