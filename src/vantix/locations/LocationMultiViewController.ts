import { markRaw } from 'vue'
import type { ApiReply } from '@/common/http/reply'
import { getRights } from '@/common/rights/hasRight'
import { openDialog } from '@/common/ui/dialogs/openDialog'
import { WholeList } from '@/common/ui/lists/WholeList'
import { LocationService } from '../api/LocationService'
import { loadLocations } from '../frame/loadSite'
import { session } from '../frame/session'
import { site } from '../frame/siteCaches'
import type { Location } from '../records/location'
import { openAddLocationDialog } from '../pickers/openAddLocationDialog'
import { RecordList } from '../viewer/RecordList'
import { flattenEntries, createLocationTree, type LocationEntry } from './locationTree'
import { PrintQrController } from './PrintQrController'

async function loadLocationTree() {
  const [reply] = await Promise.all([LocationService.getParentLocations(), loadLocations()])
  return Array.isArray(reply.data) ? createLocationTree(reply.data, site.locations ?? []) : (reply as ApiReply<never>)
}

export class LocationMultiViewController extends RecordList<LocationEntry, Location> {
  readonly pages = this.addController(new WholeList(loadLocationTree))
  readonly qrPrintList = this.addController(new PrintQrController())

  override start(): void {
    super.start()
    void this.pages.reload()
  }

  getRecord({ location }: LocationEntry): Location {
    return location
  }

  get rights() {
    return getRights(session.user?.permissions, 'PPM_LOC')
  }

  async addLocation(): Promise<void> {
    const location = await openAddLocationDialog()
    if (!location) return
    // The list that is being loaded may lack the new location, so it is loaded again.
    if (this.pages.loading) await this.pages.reload()
    else this.pages.allRows.unshift({ location, assets_count: 0, children: [] })
  }

  override updateListedRecord(location: Location): void {
    super.updateListedRecord(location)
    site.locations &&= markRaw(
      site.locations.map((listedLocation) => (listedLocation.uuid === location.uuid ? location : listedLocation)),
    )
  }

  /** Called after the deletion. Reloads the list, because the locations inside this one are now at the top level. */
  async deleteLocation({ uuid }: Location): Promise<void> {
    this.closeAndRemoveFromList({ uuid })
    await this.pages.reload()
  }

  async openPrintDialog(): Promise<void> {
    this.qrPrintList.updateRecords(site.locations)
    await openDialog(
      () => import('./PrintQr.vue'),
      { qrPrintList: this.qrPrintList },
      { size: 'lg', ignoresOutsideClick: true },
    )
  }

  protected override get loadedRows(): LocationEntry[] {
    return flattenEntries(this.pages.allRows)
  }
}
