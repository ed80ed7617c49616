import type { SessionRecord } from '@/common/session/sessionRecord'
import { get, mainService } from './maintenanceService'

export const LoginService = mainService({
  getUserProfileData: get<SessionRecord>('getUserProfileData'),
  logout: get<void, { all?: 1 } | void>('logout'),
})
