import { watch } from 'vue'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LocationService } from '@/vantix/api/LocationService'
import { pickAsset } from '@/vantix/pickers/pickAsset'
import { pickEmployee } from '@/vantix/pickers/pickAssignee'
import { pickLocation } from '@/vantix/pickers/pickLocation'
import { pickVendor } from '@/vantix/pickers/pickVendor'
import { getEmployeeName } from '@/vantix/frame/display'
import { getAssetLabel } from '@/vantix/records/asset'
import type { PPMField } from '@/vantix/records/form'
import type { Location } from '@/vantix/records/location'
import type { FieldHost } from '../fieldHost'

interface PickerState {
  /** The text that is shown while nothing is selected. */
  prompt: string
  selectedRecordName?: string
  /** Lets the person choose a record. Undefined if the surrounding form has no method that accepts such a record. */
  pick?: () => Promise<void>
  openRecord?: () => unknown
}

/** The input of a field whose value is another record. */
export class PickerInputController extends Controller {
  /** The names of locations by uuid, because a record contains only the uuid of its location. */
  private readonly locationNames = new Map<unknown, string>()

  constructor(
    private readonly props: { field: PPMField },
    private readonly host: FieldHost,
  ) {
    super()
  }

  override start(): void {
    if (this.props.field.type !== 'select_location') return
    this.onEnd(watch(() => this.host.values.location, this.loadLocationName, { immediate: true }))
  }

  /** The user ids in an employee field, whose value is either one id or a list. */
  get userIds(): (number | string)[] {
    const { type, name } = this.props.field
    return type === 'select_employee' ? ([this.host.values[name] || []].flat() as (number | string)[]) : []
  }

  get state(): PickerState {
    const { host } = this
    switch (this.props.field.type) {
      case 'select_employee':
        return {
          prompt: LANG.PICK_EMPLOYEE,
          selectedRecordName: this.userIds.map(getEmployeeName).join(', '),
          pick:
            host.updateEmployee && (() => this.pickRecord(pickEmployee, (employee) => host.updateEmployee!(employee))),
        }
      case 'select_location':
        return {
          prompt: LANG.SELECT_LOCATION,
          selectedRecordName: this.locationNames.get(host.values.location),
          pick: host.selectLocation && (() => this.pickRecord(pickLocation, this.rememberAndSelectLocation)),
        }
      case 'select-asset':
        return this.assetState
      case 'select-vendor':
        return {
          prompt: LANG.SELECT_VENDOR,
          selectedRecordName: host.selectedVendor?.Name,
          pick: host.associateVendor && (() => this.pickRecord(pickVendor, (vendor) => host.associateVendor!(vendor))),
        }
      default:
        return { prompt: this.props.field.type }
    }
  }

  private get assetState(): PickerState {
    const { host } = this
    const { selectedAsset } = host
    const openPicker = () => pickAsset(host.searchAsset?.bind(host))
    return {
      prompt: LANG.SELECT_ASSET,
      selectedRecordName: selectedAsset ? getAssetLabel(selectedAsset) : undefined,
      pick: host.associateAsset && (() => this.pickRecord(openPicker, (asset) => host.associateAsset!(asset))),
      openRecord: selectedAsset && host.openAssetView ? () => host.openAssetView!(selectedAsset) : undefined,
    }
  }

  private async pickRecord<Row>(
    openPicker: () => Promise<Row | undefined>,
    onPicked: (row: Row) => unknown,
  ): Promise<void> {
    if (this.isPending('pick')) return
    const row = await this.getResultIfLatest('pick', openPicker())
    if (row) await this.getResultIfLatest('pick', Promise.resolve(onPicked(row)))
  }

  private rememberAndSelectLocation(location: Location): unknown {
    this.locationNames.set(location.uuid, location.Name)
    return this.host.selectLocation!(location)
  }

  private async loadLocationName(uuid: unknown): Promise<void> {
    if (!uuid || this.locationNames.has(uuid)) return
    const reply = await this.getResultIfLatest('location', LocationService.getByUuid({ uuid: String(uuid) }))
    const location = reply?.data?.[0]?.location
    if (location) this.locationNames.set(uuid, location.Name)
  }
}
