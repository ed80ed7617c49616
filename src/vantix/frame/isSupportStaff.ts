import { readSession } from '@/common/session/session'

/** Whether the user belongs to the product's own support staff, who may do a few things that nobody else may do. */
export const isSupportStaff = () => readSession()?.designation_name === 'Backend'
