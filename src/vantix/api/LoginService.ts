import type { SessionRecord } from '@/common/session/sessionRecord'
import { get, createMainService } from './createService'

export const LoginService = createMainService({
  getUserProfileData: get<SessionRecord>('getUserProfileData'),
  logout: get<void, { all?: 1 } | void>('logout'),
})
