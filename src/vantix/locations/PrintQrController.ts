import { site } from '../frame/siteCaches'
import { getLocationLabelText, type AccessType } from '../qr/labelText'
import { PrintList } from '../qr/PrintList'
import type { Location } from '../records/location'
import { toNodeChoices } from '../records/node'

export class PrintQrController extends PrintList<Location> {
  access: AccessType = 'private'
  /** The uuid in the choice. */
  chosen?: string

  get choices() {
    return toNodeChoices(site.locations?.toSorted((one, other) => Number(one.seq) - Number(other.seq) || 0))
  }

  textOf(location: Location): string {
    return getLocationLabelText(location, this.access)
  }

  addChosen(): void {
    const location = site.locations?.find(({ uuid }) => uuid === this.chosen)
    if (location) this.add(location)
  }

  takeAll(): void {
    this.records = [...(site.locations ?? [])]
  }
}
