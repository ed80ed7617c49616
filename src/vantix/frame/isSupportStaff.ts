import { readSession } from '@/common/session/session'

export const isSupportStaff = () => readSession()?.designation_name === 'Backend'
