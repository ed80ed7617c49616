import { markRaw } from 'vue'
import { rightsOn } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { WholeList } from '@/common/ui/lists/WholeList'
import { LocationService } from '../api/LocationService'
import { session } from '../frame/session'
import { loadLocations, site } from '../frame/siteCaches'
import type { Location } from '../records/location'
import { addLocation } from '../pickers/addLocation'
import { everyEntry, locationTree } from './locationTree'
import { PrintQrController } from './PrintQrController'

async function readEntries() {
  const [reply] = await Promise.all([LocationService.getParentLocations(), loadLocations()])
  return { ...reply, data: reply.data && locationTree(reply.data, site.locations ?? []) }
}

export class LocationMultiViewController extends Controller {
  readonly entries = this.has(new WholeList(readEntries))
  readonly labels = this.has(new PrintQrController())
  /** The location in the viewer. */
  opened?: Location

  override start(): void {
    void this.entries.reload()
  }

  get rights() {
    return rightsOn(session.user?.permissions, 'PPM_LOC')
  }

  async add(): Promise<void> {
    const location = await addLocation()
    if (location) this.entries.all.unshift({ location, assets_count: 0, within: [] })
  }

  /** The viewer may have moved on to another location by the time a save is answered. */
  saved(location: Location): void {
    const entry = everyEntry(this.entries.all).find((entry) => entry.location.uuid === location.uuid)
    if (entry) entry.location = location
    site.locations &&= markRaw(site.locations.map((held) => (held.uuid === location.uuid ? location : held)))
  }

  async deleteLocation({ uuid }: Location): Promise<void> {
    if (this.opened?.uuid === uuid) this.opened = undefined
    await this.entries.reload()
  }

  async printQr(): Promise<void> {
    await openDialog(() => import('./PrintQr.vue'), { labels: this.labels }, { size: 'lg', stay: true })
  }
}
