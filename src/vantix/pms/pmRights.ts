import { rightsOn } from '@/common/rights/hasRight'
import { session } from '../frame/session'

export const pmRights = () => rightsOn(session.user?.permissions, 'PPM_PMS')
