import type { Meter } from '@/admin/meters/meterRecord'
import type { MeterReading } from '@/admin/meters/readingRecord'
import { SwitchController } from '@/admin/meters/remote/SwitchController'
import { UnitMeterService, type SwitchAction } from '@/admin/meters/UnitMeterService'
import { today } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'

const ACTION_BY_STATUS: Record<string, SwitchAction> = { UP: 'STOP', DOWN: 'START' }

const requestLatestReadings = (unit: string) =>
  DataService.postMeterRequest(DataService.societyPath('latestunitsreadingbydate'), { unitnos: [unit], date: today() })

/** Shows the record and the latest reading of a unit's default meter, and switches the unit's power on and off. */
export class UnitMeterController extends Controller {
  private unit_no = ''
  readonly mtrRdg = this.addController(
    new LoadedRecord(() => requestLatestReadings(this.unit_no), getRowsIfList<MeterReading>),
  )
  readonly reading = this.addController(
    new LoadedRecord(
      () => UnitMeterService.loadMeter({ unit_no: this.unit_no }),
      ({ data }) => ((data as Meter | undefined)?.unit_no ? (data as Meter) : undefined),
    ),
  )
  /** The empty options replace the default `{ force: 1 }`, which only the meter screen sends. */
  readonly switchController = this.addController(new SwitchController(() => this.reading.value, {}))

  /** Undefined if the meter's status is neither "UP" nor "DOWN". */
  get availableAction(): SwitchAction | undefined {
    return ACTION_BY_STATUS[this.reading.value?.status ?? '']
  }

  async loadUnitMeter(unit: string): Promise<void> {
    this.unit_no = unit
    await Promise.all([this.reading.load(), this.mtrRdg.load()])
  }

  async startStopRealMeter(): Promise<void> {
    if (this.availableAction) await this.switchController.startStopRealMeter(this.reading.value!, this.availableAction)
  }
}
