import type { SessionRecord } from '@/common/session/sessionRecord'
import { get, mainService } from './maintenanceService'

export const LoginService = mainService({
  getUserProfileData: get<SessionRecord>('getUserProfileData'),
  logout: get<void>('logout'),
})
