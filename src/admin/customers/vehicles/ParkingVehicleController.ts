import { UnitScreen } from '../UnitScreen'
import { AccessController } from './access/AccessController'
import { DevicesController } from './access/DevicesController'
import { EntryLogController } from './access/EntryLogController'
import { ParkingController } from './parking/ParkingController'
import { SlotLocationsController } from './parking/SlotLocationsController'
import { TagController } from './vehicles/TagController'
import { VehiclesController } from './vehicles/VehiclesController'

export type Subject = 'vehicles' | 'parking' | 'access' | 'devices' | 'log'

/** Vehicles, their slots and what lets them through the gate. Each subject has its controller and its tab. */
export class ParkingVehicleController extends UnitScreen {
  tab: Subject = 'vehicles'
  readonly vehicles = this.addController(new VehiclesController())
  readonly tags = this.addController(new TagController(this.vehicles))
  readonly parking = this.addController(new ParkingController(this.reload))
  readonly locations = this.addController(new SlotLocationsController(this.reload))
  readonly access = this.addController(new AccessController())
  readonly devices = this.addController(new DevicesController())
  readonly log = this.addController(new EntryLogController())

  override start(): void {
    this.reload()
    this.locations.getSlotLocation()
  }

  /** A tab loads whenever it is opened, since what is done on one shows on the others. */
  show(tab: Subject): void {
    this.tab = tab
    this.reload()
  }

  private reload(): void {
    const loads = {
      vehicles: this.vehicles.reload,
      parking: this.parking.getAllParkingDetails,
      access: this.access.refreshAccessData,
      devices: this.devices.load,
      log: this.log.searchVehicleLogData,
    }
    void loads[this.tab]()
    if (this.tab === 'access') this.devices.load()
  }
}
