import { UnitScreen } from '../UnitScreen'
import { AccessController } from './access/AccessController'
import { DevicesController } from './access/DevicesController'
import { EntryLogController } from './access/EntryLogController'
import { ParkingController } from './parking/ParkingController'
import { SlotLocationsController } from './parking/SlotLocationsController'
import { TagController } from './vehicles/TagController'
import { VehiclesController } from './vehicles/VehiclesController'

export type TabKey = 'vehicles' | 'parking' | 'access' | 'devices' | 'log'

/** Manages vehicles, parking slots, and the cards and tags that open gates. Each tab has its own controller. */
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

  /** Reloads a tab whenever it is opened, because a change in one tab can affect the others. */
  changeTab(tab: TabKey): void {
    this.tab = tab
    this.reloadTab()
  }

  private reloadTab(): void {
    const tabLoaders = {
      vehicles: this.vehiclesController.reload,
      parking: this.parkingController.getAllParkingDetails,
      access: this.accessController.refreshAccessData,
      devices: this.devicesController.load,
      log: this.logController.searchVehicleLogData,
    }
    void tabLoaders[this.tab]()
    if (this.tab === 'access') this.devicesController.load()
  }
}
