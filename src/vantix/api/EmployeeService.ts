import type { ByUuid, Change, Draft } from '@/vantix/records/node'
import type { Employee, EmployeeNode, TeamNode, TeamRow } from '@/vantix/records/people'
import { deleteCall, get, mainService, maintenanceService, post, put } from './maintenanceService'

type OfUser = { user_id: number }
type Since = OfUser & { from_date: string }

export const EmployeeService = {
  ...mainService({
    getAllEmployee: get<Employee[]>('nonresidents'),
  }),
  ...maintenanceService({
    getEmployeeByUserId: get<EmployeeNode[], OfUser>('v3/employee', 'site_id'),
    getEmployeeWorkorder: get<unknown, Since>('v3/employee/workorder/stats?breakdown=false', 'site_id'),
    getEmployeeWorkorderWithwos: get<unknown, Since>('v3/employee/workorder/statswithwo?breakdown=false', 'site_id'),
    addEmployee: post<EmployeeNode, OfUser & { role: 'emp' }>('v3/employee', 'site_uuid', 'created_by'),
    deleteEmployee: deleteCall<unknown, EmployeeNode>('v3/employee'),

    getTeams: get<TeamRow[]>('v3/teams', 'site_uuid'),
    addTeam: post<TeamNode, Draft<TeamNode, 'Name'>>('v3/team', 'created_by', 'site_uuid'),
    /** A `user_id` adds that user to the team. */
    updateTeam: put<TeamNode, Change<TeamNode> & Partial<OfUser>>('v3/team', 'updated_by'),
    removeEmployee: deleteCall<unknown, ByUuid & OfUser>('v3/team/employee'),
    deleteTeam: deleteCall<unknown, ByUuid>('v3/team'),
  }),
}
