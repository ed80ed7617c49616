import { DataService } from '@/common/http/DataService'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { queryString } from '@/common/ui/search/queryString'
import type { Search } from '@/common/ui/search/searchKinds'

/** A list whose search is spelled out in its path: "expenseBy", the kind, and then each input. */
export class PathSearch<Row> extends LoadedList<Row, string> {
  last?: Search

  constructor(private readonly pathOf: (kind: string) => string) {
    super((path) => DataService.getRequest(path))
  }

  async searchItems(kind: string, values: Search['values']): Promise<void> {
    const { query, message = '' } = queryString(kind, values)
    if (!validateForm([[!query, message]])) return
    this.last = { kind, values }
    await this.load(this.pathOf(kind) + query)
  }
}
