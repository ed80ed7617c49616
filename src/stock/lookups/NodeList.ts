import { listIn } from '@/common/screen/Loaded'
import { Kept } from '@/common/society/lookUp'
import type { Choice } from '@/common/ui/inputs/fields'

/** A list that forms choose from by uuid, kept while the page lasts. */
export class NodeList<Row> extends Kept<readonly Row[]> {
  constructor(
    name: string,
    request: () => Promise<unknown>,
    private readonly choiceOf: (row: Row) => Choice,
  ) {
    // Frozen, so that ten thousand rows are not watched for changes.
    super(`stock ${name}`, request, (reply) => Object.freeze(listIn<Row>(reply)))
  }

  get rows(): readonly Row[] {
    return this.value ?? []
  }

  get choices(): Choice[] {
    return this.rows.map(this.choiceOf)
  }

  readonly find = (id: unknown): Row | undefined =>
    this.rows.find((row) => String(this.choiceOf(row).value) === String(id))

  readonly nameOf = (id: unknown): string => {
    const row = this.find(id)
    return row ? this.choiceOf(row).label : ''
  }

  /** Reads it unless it is there. A failure is left in `failure`, which `ListFailures` shows. */
  readonly need = async (): Promise<void> => {
    await Promise.allSettled([this.load()])
  }

  /** The row as the service has it now; see `current` in `common/http`. */
  async current(row: Row): Promise<Row> {
    const { current } = await import('@/common/http/current')
    return current(row, this.renewed(), (one) => this.choiceOf(one).value)
  }
}

export const byName = ({ uuid, Name }: { uuid: string; Name?: string }): Choice => ({ value: uuid, label: Name ?? '' })
