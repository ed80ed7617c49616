import { mountApp } from '@/common/screen/mountApp'
import Notifications from './notifications/Notifications.vue'

mountApp(Notifications)
