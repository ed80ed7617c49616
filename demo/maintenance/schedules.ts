import { success, type Routes } from '../core/route'
import { change, list, remove, update } from './handlers'

/** The owner's uuid is called `pm_uuid` whatever its kind. */
const addScheduleTo = (label: string) =>
  change(
    label,
    (owner, { body }, { graph }) => success(graph.add('SCHEDULE', owner.site_uuid, body), 'Schedule added.'),
    'pm_uuid',
  )

export const scheduleRoutes: Routes = {
  'GET ppm/v3/schedule/pm': list('SCHEDULE', ({ pm_uuid }) => ({ pm_uuid })),
  'POST ppm/v3/schedule/pm': addScheduleTo('PM'),
  'PUT ppm/v3/schedule': update('SCHEDULE', 'Schedule updated.'),
  'DELETE ppm/v3/schedule': remove('SCHEDULE', 'Schedule deleted.'),
}
