import { toRaw } from 'vue'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import { matches } from './matches'

const STEP = 50

/** A list that the service only hands out whole. It is searched here, and drawn in part with `LoadMore` at its end. */
export class WholeList<Row> extends Controller {
  all: Row[] = []
  search = ''
  /** The last request brought no list. The rows of the one before stay. */
  failed = false
  private drawn = STEP
  private asked = 0

  constructor(private readonly load: () => Promise<ApiReply<Row[]>>) {
    super()
  }

  override start(): void {
    void this.reload()
  }

  /** Searches the plain records: following every value of thousands would make typing slow. */
  private get found(): Row[] {
    return this.all.filter((row) => matches(toRaw(row), this.search))
  }

  get rows(): Row[] {
    return this.found.slice(0, this.drawn)
  }

  get hasMore(): boolean {
    return this.found.length > this.drawn
  }

  async reload(): Promise<void> {
    const asked = ++this.asked
    const reply = await this.newest('rows', this.load())
    if (asked !== this.asked) return
    const rows = isSuccess(reply) ? reply?.data : undefined
    this.failed = !rows
    this.all = rows ?? this.all
  }

  async more(): Promise<void> {
    if (this.hasMore) this.drawn += STEP
    else await this.reload()
  }
}
