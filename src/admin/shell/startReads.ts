import { at } from '@/common/http/address'
import type { SessionRecord } from '@/common/session/sessionRecord'

/** What `StartUpController` will ask for. The largest first, since a browser sends only six at a time. */
export const startReads = ({ societyId, role }: SessionRecord) => [
  'constantBySocietyAndUsers',
  'rights/all',
  at`society/${societyId}`,
  at`getSocietyConfig/${societyId}`,
  at`getBillType/${societyId}`,
  ...(role === 'admin' ? [at`getSocietyConfigurations/${societyId}`, at`${societyId}/userbilltype`] : []),
]
