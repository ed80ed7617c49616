import { started } from '@/common/testing/harness'
import { AdminDashboardController } from '../dashboards/home/AdminDashboardController'
import { BoardController } from '../dashboards/home/board/BoardController'
import { openScreen } from './openScreen'

/** The home with its widgets. A test takes its family with `host.family(…)`, and reads what a chart was given. */
export async function openBoard() {
  const home = await openScreen(AdminDashboardController, { path: '/dashboard' })
  const board = await started(new BoardController(home))
  return { home, board, host: board.host, chart: (id: string) => board.host.charts.get(id)?.props }
}
