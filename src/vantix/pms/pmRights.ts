import { getRights } from '@/common/rights/hasRight'
import { session } from '../frame/session'

export const getPmRights = () => getRights(session.user?.permissions, 'PPM_PMS')
