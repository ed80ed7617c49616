import { site } from '../frame/siteCaches'
import { locationLabelText, type AccessType } from '../qr/labelText'
import { PrintList } from '../qr/PrintList'
import type { Location } from '../records/location'
import { choicesOf } from '../records/node'

export class PrintQrController extends PrintList<Location> {
  access: AccessType = 'private'
  /** The uuid in the choice. */
  chosen?: string

  get choices() {
    return choicesOf(site.locations?.toSorted((one, other) => Number(one.seq) - Number(other.seq) || 0))
  }

  textOf(location: Location): string {
    return locationLabelText(location, this.access)
  }

  addChosen(): void {
    const location = site.locations?.find(({ uuid }) => uuid === this.chosen)
    if (location) this.add(location)
  }

  takeAll(): void {
    this.printList = [...(site.locations ?? [])]
  }
}
