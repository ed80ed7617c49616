import { Controller } from '@/common/screen/Controller'
import type { WithUuid } from '../records/node'

/** The records whose labels are printed. A record can be listed several times: a room needs one label for each door. */
export class PrintList<T extends WithUuid> extends Controller {
  recordsToPrint: T[] = []

  add(record: T): void {
    this.recordsToPrint = [...this.recordsToPrint, record]
  }

  remove({ uuid }: WithUuid): void {
    const removedIndex = this.recordsToPrint.findIndex((record) => record.uuid === uuid)
    this.recordsToPrint = this.recordsToPrint.filter((_, at) => at !== removedIndex)
  }

  clear(): void {
    this.recordsToPrint = []
  }

  /** Replaces the chosen records by their current versions, and removes those that have been deleted. */
  updateRecords(all: readonly T[] | undefined): void {
    if (all)
      this.recordsToPrint = this.recordsToPrint.flatMap(({ uuid }) => all.find((record) => record.uuid === uuid) ?? [])
  }
}
