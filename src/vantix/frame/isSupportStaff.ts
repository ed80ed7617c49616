import { readSession } from '@/common/session/session'

/** The product's own support staff have the designation "Backend". */
export const isSupportStaff = () => readSession()?.designation_name === 'Backend'
