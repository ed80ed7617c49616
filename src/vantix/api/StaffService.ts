import type { Employee } from '@/vantix/records/people'
import { getRawReply, createMainService, post, put } from './createService'

export const StaffService = createMainService({
  getAllStaff: getRawReply<Employee[]>('getAllStaff'),
  getAllRole: getRawReply<unknown[]>('getRoles'),
  getAllEmpStatus: getRawReply<unknown[]>('constant/empstatus'),
  getAllStaffType: getRawReply<unknown[]>('getStaffTypeList'),
  /** If the service refuses the record, the `data` of the reply contains the error messages. */
  addStaff: post<unknown, object>('addStaff'),
  updateStaff: put<unknown, { id: number }>('updateStaff'),
})
