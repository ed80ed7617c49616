import { Controller } from '@/common/screen/Controller'
import type { WithUuid } from '../records/node'

/** The records whose labels are printed. A record can be listed several times: a room needs one label for each door. */
export class PrintList<T extends WithUuid> extends Controller {
  records: T[] = []

  add(record: T): void {
    this.records = [...this.records, record]
  }

  remove({ uuid }: WithUuid): void {
    const removedIndex = this.records.findIndex((record) => record.uuid === uuid)
    this.records = this.records.filter((_, at) => at !== removedIndex)
  }

  clear(): void {
    this.records = []
  }

  /** Updates the names, and removes records that have been deleted since they were chosen. */
  updateRecords(all: readonly T[] | undefined): void {
    if (all) this.records = this.records.flatMap(({ uuid }) => all.find((record) => record.uuid === uuid) ?? [])
  }
}
