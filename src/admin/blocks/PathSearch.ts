import { DataService } from '@/common/http/DataService'
import { validateForm } from '@/common/ui/inputs/checks'
import { LoadedList } from '@/common/ui/lists/LoadedList'
import { queryString } from '@/common/ui/search/queryString'
import type { Search } from '@/common/ui/search/searchKinds'

/**
 * A list whose search is part of the request's path. For each kind of search, `getPathOfKind` returns the beginning of
 * the path, such as "expenseByDate". The searched values are added to it.
 */
export class PathSearch<Row> extends LoadedList<Row, string> {
  lastSearch?: Search

  constructor(private readonly getPathOfKind: (kind: string) => string) {
    super((path) => DataService.getRequest(path))
  }

  async searchItems(kind: string, values: Search['values']): Promise<void> {
    const { query, message = '' } = queryString(kind, values)
    if (!validateForm([[!query, message]])) return
    this.lastSearch = { kind, values }
    await this.load(this.getPathOfKind(kind) + query)
  }
}
