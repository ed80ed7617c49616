import { Controller } from '@/common/screen/Controller'
import type { ByUuid } from '../records/node'

/** Whose labels go on a sheet. A record may have several, as a room has one for each of its doors. */
export class PrintList<T extends ByUuid> extends Controller {
  printList: T[] = []

  add(record: T): void {
    this.printList = [...this.printList, record]
  }

  remove({ uuid }: ByUuid): void {
    const first = this.printList.findIndex((record) => record.uuid === uuid)
    this.printList = this.printList.filter((_, at) => at !== first)
  }

  clear(): void {
    this.printList = []
  }

  /** Takes over new names, and drops what has been deleted since it was chosen. */
  updateRecords(all: readonly T[] | undefined): void {
    if (all) this.printList = this.printList.flatMap(({ uuid }) => all.find((record) => record.uuid === uuid) ?? [])
  }
}
