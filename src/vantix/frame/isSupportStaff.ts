import { readSession } from '@/common/session/session'

/** The product's own support staff, who may do a few things that no right grants. */
export const isSupportStaff = () => readSession()?.designation_name === 'Backend'
