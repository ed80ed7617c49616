import { today } from '@/common/format/dates'
import { Controller } from '@/common/screen/Controller'
import { Pages } from '@/common/ui/lists/Pages'
import { Table } from '@/common/ui/lists/Table'
import { TaskService } from '@/vantix/api/legacy/TaskService'
import type { TaskOccurrence } from '../records'

export type TaskFilter = 'OPEN' | 'PENDING' | 'DONE' | 'today'

function requestTasks(filter: TaskFilter, page_no: number, per_page: number) {
  const page = { page_no, per_page, key: 'null' }
  if (filter === 'today') return TaskService.getTaskBetweenDate({ from: today(), to: today(), ...page })
  return TaskService.getTaskByStatus({ Status: filter, ...page })
}

export class OccurrencesController extends Controller {
  activeFilter?: TaskFilter
  readonly pages = this.addController(new Pages<TaskOccurrence, TaskFilter>(requestTasks, { size: 20 }))
  readonly table = new Table(() => this.pages.rows, {
    pageSize: Infinity,
    sort: { key: 'updated_at', descending: true },
  })

  filterTasks(filter: TaskFilter): void {
    this.activeFilter = filter
    void this.pages.search(filter)
  }
}
