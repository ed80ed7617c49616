import { findCurrentVersion } from '@/common/http/current'
import { getRights } from '@/common/rights/hasRight'
import { Controller } from '@/common/screen/Controller'
import { getSignedInUser } from '@/common/session/session'
import { LocationService } from '../api/LocationService'
import { openQrConfig } from '../qr/openQrConfig'
import type { Location, LocationRow } from '../records/location'
import { RecordEditor } from '../viewer/RecordEditor'
import { warningDelete } from '../frame/warningDelete'

export interface LocationViewHooks {
  saved?: (location: Location) => unknown
  deleted?: (location: Location) => unknown
}

export class LocationViewController extends Controller {
  readonly rights = getRights(getSignedInUser().permissions, 'PPM_LOC')
  readonly editor: RecordEditor<Location>

  constructor(
    location: Location,
    private readonly hooks: LocationViewHooks,
  ) {
    super()
    this.editor = this.addController(
      new RecordEditor(
        location,
        (change) => LocationService.updateLocation({ ...this.editor.record, ...change }),
        () => hooks.saved?.(this.editor.record),
        this.latest,
      ),
    )
  }

  get location(): Location {
    return this.editor.values
  }

  private async latest(location: Location): Promise<Location> {
    const found = LocationService.getByUuid({ uuid: location.uuid })
    return (await findCurrentVersion<LocationRow>({ location }, found, (row) => row.location.uuid)).location
  }

  async openAccessSettings(): Promise<void> {
    await openQrConfig(this.location, (access) => this.editor.saveChange(access))
  }

  async deleteLocation(): Promise<void> {
    const { record } = this.editor
    if (!(await warningDelete({ Name: record.Name }))) return
    if (await this.sendWrite('delete', () => LocationService.delete(record))) this.hooks.deleted?.(record)
  }
}
