import { UnitScreen } from '../UnitScreen'
import { AccessController } from './access/AccessController'
import { DevicesController } from './access/DevicesController'
import { EntryLogController } from './access/EntryLogController'
import { ParkingController } from './parking/ParkingController'
import { SlotLocationsController } from './parking/SlotLocationsController'
import { TagController } from './vehicles/TagController'
import { VehiclesController } from './vehicles/VehiclesController'

export type TabKey = 'vehicles' | 'parking' | 'access' | 'devices' | 'log'

/** Vehicles, their slots and what lets them through the gate. Each subject has its controller and its tab. */
export class ParkingVehicleController extends UnitScreen {
  tab: TabKey = 'vehicles'
  readonly vehiclesController = this.addController(new VehiclesController())
  readonly tagController = this.addController(new TagController(this.vehiclesController))
  readonly parkingController = this.addController(new ParkingController(this.reloadTab))
  readonly locationsController = this.addController(new SlotLocationsController(this.reloadTab))
  readonly accessController = this.addController(new AccessController())
  readonly devicesController = this.addController(new DevicesController())
  readonly logController = this.addController(new EntryLogController())

  override start(): void {
    this.reloadTab()
    this.locationsController.getSlotLocation()
  }

  /** A tab loads whenever it is opened, since what is done on one shows on the others. */
  changeTab(tab: TabKey): void {
    this.tab = tab
    this.reloadTab()
  }

  private reloadTab(): void {
    const loadTab = {
      vehicles: this.vehiclesController.reload,
      parking: this.parkingController.getAllParkingDetails,
      access: this.accessController.refreshAccessData,
      devices: this.devicesController.load,
      log: this.logController.searchVehicleLogData,
    }
    void loadTab[this.tab]()
    if (this.tab === 'access') this.devicesController.load()
  }
}
