import { pagedReply, success, type Routes } from '../core/route'
import { HOUR, nthInCycle, timestamp, times } from '../core/sampleHelpers'

declare module '../core/route' {
  interface Site {
    notifications: ReturnType<typeof createSampleNotifications>
  }
}

const MESSAGES = [
  'A work order was assigned to you: Weekly check of the fire pump.',
  'New service request from B-304: Kitchen tap is leaking.',
  'Your work order is due today: Service the lift of tower A.',
  'Vikram Rao commented on "Test the fire alarm": Please add a photo of the panel.',
  'Water will be off in tower C tomorrow from 10:00 to 12:00.',
]

export const createSampleNotifications = () =>
  times(23, (n) => ({ id: 23 - n, message: nthInCycle(MESSAGES, n), created_at: timestamp(-(1 + n * 7.3) * HOUR) }))

export const notificationRoutes: Routes = {
  // This reply does not contain the total number of notifications.
  'GET main/getmynotifications': (call, site) => success(pagedReply(site.notifications, call).data),
}
