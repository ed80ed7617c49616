import { watch } from 'vue'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LocationService } from '@/vantix/api/LocationService'
import { pickAsset } from '@/vantix/pickers/pickAsset'
import { pickEmployee } from '@/vantix/pickers/pickAssignee'
import { pickLocation } from '@/vantix/pickers/pickLocation'
import { pickVendor } from '@/vantix/pickers/pickVendor'
import { getEmployeeName } from '@/vantix/frame/display'
import type { PPMField } from '@/vantix/records/form'
import type { Location } from '@/vantix/records/location'
import type { FieldHost } from '../fieldHost'

interface Kind {
  /** What the input says while nothing is chosen. */
  prompt: string
  chosen?: string
  /** Missing where the host takes no choice of this kind. */
  pick?: () => Promise<void>
  open?: () => unknown
}

/** A field whose value is another record. */
export class PickerInputController extends Controller {
  /** By uuid, which is all that a record holds of its location. */
  private readonly locationNames = new Map<unknown, string>()

  constructor(
    private readonly props: { field: PPMField },
    private readonly host: FieldHost,
  ) {
    super()
  }

  override start(): void {
    if (this.props.field.type !== 'select_location') return
    this.onEnd(watch(() => this.host.values.location, this.readLocation, { immediate: true }))
  }

  /** The user ids in an employee field, which holds one or a list. */
  get people(): (number | string)[] {
    const { type, name } = this.props.field
    return type === 'select_employee' ? ([this.host.values[name] || []].flat() as (number | string)[]) : []
  }

  get kind(): Kind {
    const { host } = this
    switch (this.props.field.type) {
      case 'select_employee':
        return {
          prompt: LANG.PICK_EMPLOYEE,
          chosen: this.people.map(getEmployeeName).join(', '),
          pick: host.updateEmployee && (() => this.pick(pickEmployee, (employee) => host.updateEmployee!(employee))),
        }
      case 'select_location':
        return {
          prompt: LANG.SELECT_LOCATION,
          chosen: this.locationNames.get(host.values.location),
          pick: host.selectLocation && (() => this.pick(pickLocation, this.takeLocation)),
        }
      case 'select-asset':
        return this.assetKind
      case 'select-vendor':
        return {
          prompt: LANG.SELECT_VENDOR,
          chosen: host.selectedVendor?.Name,
          pick: host.associateVendor && (() => this.pick(pickVendor, (vendor) => host.associateVendor!(vendor))),
        }
      default:
        return { prompt: this.props.field.type }
    }
  }

  private get assetKind(): Kind {
    const { host } = this
    const { selectedAsset } = host
    const picker = () => pickAsset(host.searchAsset?.bind(host))
    return {
      prompt: LANG.SELECT_ASSET,
      chosen: selectedAsset?.Name,
      pick: host.associateAsset && (() => this.pick(picker, (asset) => host.associateAsset!(asset))),
      open: selectedAsset && host.openAssetView ? () => host.openAssetView!(selectedAsset) : undefined,
    }
  }

  private async pick<Row>(picker: () => Promise<Row | undefined>, take: (row: Row) => unknown): Promise<void> {
    if (this.isPending('pick')) return
    const row = await this.latestResult('pick', picker())
    if (row) await this.latestResult('pick', Promise.resolve(take(row)))
  }

  private takeLocation(location: Location): unknown {
    this.locationNames.set(location.uuid, location.Name)
    return this.host.selectLocation!(location)
  }

  private async readLocation(uuid: unknown): Promise<void> {
    if (!uuid || this.locationNames.has(uuid)) return
    const reply = await this.latestResult('location', LocationService.getByUuid({ uuid: String(uuid) }))
    const location = reply?.data?.[0]?.location
    if (location) this.locationNames.set(uuid, location.Name)
  }
}
