// Screens that no menu or link leads to. Each lies at #!/site/<id>/unlisted/<name>, and this table loads only there:
//   alerts: { view: () => import('./pms/Alerts.vue') },
import { unlistedScreen, type Unlisted } from '@/common/ui/unlistedScreen'

export const UNLISTED: Record<string, Unlisted> = {
  // Settings and columns

  // Dashboards

  // Planned maintenance

  // Assets
}

export default unlistedScreen(UNLISTED)
