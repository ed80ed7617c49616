import type { Reminder } from '@/admin/settings/reminders/reminderForm'
import { collection } from '../core/collection'
import type { Routes } from '../core/route'
import { day } from '../core/sample'
import { share } from '../core/share'

const reminders = share((): Reminder[] => [
  {
    id: 1,
    name: 'Insurance renewal',
    before: '30',
    start_date: day(45),
    notifications: '{"emails":["admin@demo.example"],"phone_nos":"","esc_emails":["master@demo.example"]}',
    data: { vendor: 'Harbour Assurance', planned_completion_date: day(75) },
  },
  { id: 2, name: 'Lift licence', before: null, notifications: null, data: { planned_completion_date: day(140) } },
])

const register = collection(reminders, {
  name: 'task',
  texts: ['data'],
  complete: (_, { body: { vendor, planned_completion_date } }) => ({ data: { vendor, planned_completion_date } }),
})

export const reminderRoutes: Routes = {
  'GET ppm/v1/society/:society/tasksbycategory': register.list(),
  'POST ppm/v1/society/:society/addtask': register.add,
  'POST ppm/v1/society/:society/updatetask': register.change,
  'POST ppm/v1/society/:society/deletetask': register.remove,
}
