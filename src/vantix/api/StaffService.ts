import type { Employee } from '@/vantix/records/people'
import { getBare, mainService, post, put } from './maintenanceService'

export const StaffService = mainService({
  getAllStaff: getBare<Employee[]>('getAllStaff'),
  getAllRole: getBare<unknown[]>('getRoles'),
  getAllEmpStatus: getBare<unknown[]>('constant/empstatus'),
  getAllStaffType: getBare<unknown[]>('getStaffTypeList'),
  /** A refusal lists its messages in `data`. */
  addStaff: post<unknown, object>('addStaff'),
  updateStaff: put<unknown, { id: number }>('updateStaff'),
})
