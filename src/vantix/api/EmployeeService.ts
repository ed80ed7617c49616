import type { WithUuid, Change, Draft } from '@/vantix/records/node'
import type { Employee, EmployeeNode, TeamNode, TeamRow } from '@/vantix/records/people'
import { deleteCall, get, createMainService, createMaintenanceService, post, put } from './createService'

type UserRef = { user_id: number }
type UserStatsQuery = UserRef & { from_date: string }

export const EmployeeService = {
  ...createMainService({
    getAllEmployee: get<Employee[]>('nonresidents'),
  }),
  ...createMaintenanceService({
    getEmployeeByUserId: get<EmployeeNode[], UserRef>('v3/employee', 'site_id'),
    getEmployeeWorkorder: get<unknown, UserStatsQuery>('v3/employee/workorder/stats?breakdown=false', 'site_id'),
    getEmployeeWorkorderWithwos: get<unknown, UserStatsQuery>(
      'v3/employee/workorder/statswithwo?breakdown=false',
      'site_id',
    ),
    addEmployee: post<EmployeeNode, UserRef & { role: 'emp' }>('v3/employee', 'site_uuid', 'created_by'),
    deleteEmployee: deleteCall<unknown, EmployeeNode>('v3/employee'),

    getTeams: get<TeamRow[]>('v3/teams', 'site_uuid'),
    addTeam: post<TeamNode, Draft<TeamNode, 'Name'>>('v3/team', 'created_by', 'site_uuid'),
    /** If `user_id` is given, this user is added to the team. */
    updateTeam: put<TeamNode, Change<TeamNode> & Partial<UserRef>>('v3/team', 'updated_by'),
    removeEmployee: deleteCall<unknown, WithUuid & UserRef>('v3/team/employee'),
    deleteTeam: deleteCall<unknown, WithUuid>('v3/team'),
  }),
}
