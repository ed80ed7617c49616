import { Controller } from '@/common/screen/Controller'
import type { AccessType } from '../qr/labelText'
import { site } from '../frame/siteCaches'
import type { Location } from '../records/location'

/** Which labels go on the sheet. A location may have several, one for each of its doors. */
export class PrintQrController extends Controller {
  access: AccessType = 'private'
  /** The uuid in the choice. */
  chosen?: string
  printList: Location[] = []

  get choices() {
    const bySeq = (site.locations ?? []).toSorted((one, other) => Number(one.seq) - Number(other.seq) || 0)
    return bySeq.map(({ uuid, Name }) => ({ value: uuid, label: Name }))
  }

  addChosen(): void {
    const location = site.locations?.find(({ uuid }) => uuid === this.chosen)
    if (location) this.printList.push(location)
  }

  takeAll(): void {
    this.printList = [...(site.locations ?? [])]
  }

  remove({ uuid }: Location): void {
    const first = this.printList.findIndex((location) => location.uuid === uuid)
    this.printList = this.printList.filter((_, at) => at !== first)
  }

  clear(): void {
    this.printList = []
  }
}
