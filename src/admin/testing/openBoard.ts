import { startController } from '@/common/testing/harness'
import { AdminDashboardController } from '../dashboards/home/AdminDashboardController'
import { BoardController } from '../dashboards/home/board/BoardController'
import { openScreen } from './openScreen'

/**
 * Opens the home screen with its widgets. A test selects the widgets with `host.getWidgets(…)`, and reads a chart's data
 * with `chart(id)`.
 */
export async function openBoard() {
  const home = await openScreen(AdminDashboardController, { path: '/dashboard' })
  const board = await startController(new BoardController(home))
  return { home, board, host: board.host, chart: (id: string) => board.host.charts.get(id)?.props }
}
