import { getRowsIfList } from '@/common/screen/Loaded'
import { CachedData } from '@/common/society/lookUp'
import type { Choice } from '@/common/ui/inputs/fields'

/** A list that forms choose from by uuid, kept while the page lasts. */
export class NodeLookUp<Row> extends CachedData<readonly Row[]> {
  constructor(
    name: string,
    request: () => Promise<unknown>,
    private readonly toChoice: (row: Row) => Choice,
  ) {
    // Frozen, so that ten thousand rows are not watched for changes.
    super(`stock ${name}`, request, (reply) => Object.freeze(getRowsIfList<Row>(reply)))
  }

  get rows(): readonly Row[] {
    return this.value ?? []
  }

  get choices(): Choice[] {
    return this.rows.map(this.toChoice)
  }

  readonly findByUuid = (id: unknown): Row | undefined =>
    this.rows.find((row) => String(this.toChoice(row).value) === String(id))

  readonly getName = (id: unknown): string => {
    const row = this.findByUuid(id)
    return row ? this.toChoice(row).label : ''
  }

  /** Reads it unless it is there. A failure is left in `failure`, which `ListFailures` shows. */
  readonly loadIfNeeded = async (): Promise<void> => {
    await Promise.allSettled([this.load()])
  }

  /** The row as the service has it now; see `current` in `common/http`. */
  async current(row: Row): Promise<Row> {
    const { findCurrentVersion } = await import('@/common/http/current')
    return findCurrentVersion(row, this.loadLatest(), (one) => this.toChoice(one).value)
  }
}

export const toNodeChoice = ({ uuid, Name }: { uuid: string; Name?: string }): Choice => ({
  value: uuid,
  label: Name ?? '',
})
