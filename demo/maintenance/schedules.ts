import { success, type Routes } from '../core/route'
import { withNode, listNodes, deleteNode, updateNode } from './handlers'

const addSchedule = (label: string) =>
  withNode(
    label,
    (owner, { body }, { graph }) => success(graph.add('SCHEDULE', owner.site_uuid, body), 'Schedule added.'),
    'pm_uuid',
  )

export const scheduleRoutes: Routes = {
  'GET ppm/v3/schedule/pm': listNodes('SCHEDULE', ({ pm_uuid }) => ({ pm_uuid })),
  'POST ppm/v3/schedule/pm': addSchedule('PM'),
  'PUT ppm/v3/schedule': updateNode('SCHEDULE', 'Schedule updated.'),
  'DELETE ppm/v3/schedule': deleteNode('SCHEDULE', 'Schedule deleted.'),
}
