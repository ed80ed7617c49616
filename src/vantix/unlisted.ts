// Screens that no menu or link opens. This table is loaded only for their addresses, `#!/site/<id>/unlisted/<name>`.
import { createUnlistedScreen, type UnlistedEntry } from '@/common/ui/unlistedScreen'

const trendsScreen = { view: () => import('./dashboard/Trends.vue') }

export const UNLISTED_SCREENS: Record<string, UnlistedEntry> = {
  // Settings and columns
  setting: { view: () => import('./mock-ups/PPMSetting.vue') },
  columns: { view: () => import('./columns/Columns.vue') },

  // Dashboards
  summary: { view: () => import('./dashboard/Summary.vue') },
  inventory: { view: () => import('./mock-ups/Inventory.vue') },
  mis: trendsScreen,
  mmr: trendsScreen,
  yoy: trendsScreen,

  // Planned maintenance
  alerts: { view: () => import('./alerts/Alerts.vue') },
  tasks: { view: () => import('./tasks/Tasks.vue') },
  'add-task': { view: () => import('./tasks/AddTask.vue') },

  // Assets
  'import-asset': { view: () => import('./assets/ImportAsset.vue') },
}

export default createUnlistedScreen(UNLISTED_SCREENS)
