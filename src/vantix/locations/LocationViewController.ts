import { findCurrentVersion } from '@/common/http/currentVersion'
import { getRights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { LocationService } from '../api/LocationService'
import { openQrConfig } from '../qr/openQrConfig'
import type { Location, LocationRow } from '../records/location'
import { RecordEditor } from '../viewer/RecordEditor'
import { warningDelete } from '../frame/warningDelete'

export interface LocationViewCallbacks {
  onSaved?: (location: Location) => unknown
  onDeleted?: (location: Location) => unknown
}

export class LocationViewController extends Controller {
  readonly rights = getRights(getSignedInUser().permissions, 'PPM_LOC')
  readonly editor: RecordEditor<Location>

  constructor(
    location: Location,
    private readonly callbacks: LocationViewCallbacks,
  ) {
    super()
    this.editor = this.addController(
      new RecordEditor(
        location,
        (change) => LocationService.updateLocation({ ...this.editor.record, ...change }),
        () => callbacks.onSaved?.(this.editor.record),
        this.loadLatestLocation,
      ),
    )
  }

  get location(): Location {
    return this.editor.values
  }

  private async loadLatestLocation(location: Location): Promise<Location> {
    const request = LocationService.getByUuid({ uuid: location.uuid })
    return (await findCurrentVersion<LocationRow>({ location }, request, (row) => row.location.uuid)).location
  }

  async openAccessSettings(): Promise<void> {
    await openQrConfig(this.location, (access) => this.editor.saveThenShowEdits(access))
  }

  async deleteLocation(): Promise<void> {
    const { record } = this.editor
    if (!(await warningDelete({ Name: record.Name }))) return
    if (await this.sendWrite('delete', () => LocationService.delete(record))) this.callbacks.onDeleted?.(record)
  }
}
