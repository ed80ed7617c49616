import { today } from '@/common/format/dates'
import { Controller } from '@/common/screen/Controller'
import { Pages } from '@/common/ui/lists/Pages'
import { Table } from '@/common/ui/lists/Table'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import type { Occurrence } from '../records'

export type Shown = 'OPEN' | 'PENDING' | 'DONE' | 'today'

function request(shown: Shown, page_no: number, per_page: number) {
  const page = { page_no, per_page, key: 'null' }
  if (shown === 'today') return TaskService.getTaskBetweenDate({ from: today(), to: today(), ...page })
  return TaskService.getTaskByStatus({ Status: shown, ...page })
}

/** The tasks of one status, or those due today. */
export class OccurrencesController extends Controller {
  shown?: Shown
  readonly pages = this.addController(new Pages<Occurrence, Shown>(request, { size: 20 }))
  readonly table = new Table(() => this.pages.rows, { pageSize: Infinity, sort: { key: 'updated_at', descending: true } })

  show(shown: Shown): void {
    this.shown = shown
    void this.pages.search(shown)
  }
}
