import type { Meter } from '@/admin/meters/meterRecord'
import type { MeterReading } from '@/admin/meters/readingRecord'
import { SwitchController } from '@/admin/meters/remote/SwitchController'
import { UnitMeter, type SwitchAction } from '@/admin/meters/UnitMeter'
import { today } from '@/common/format/dates'
import { DataService } from '@/common/http/DataService'
import { Controller } from '@/common/screen/Controller'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'

const OPPOSITE: Record<string, SwitchAction> = { UP: 'STOP', DOWN: 'START' }

const latestReadings = (unit: string) =>
  DataService.postMeterRequest(DataService.societyPath('latestunitsreadingbydate'), { unitnos: [unit], date: today() })

/** A unit's default meter: its record, its latest reading, and its switch. */
export class UnitMeterController extends Controller {
  private unit_no = ''
  readonly mtrRdg = this.addController(
    new LoadedRecord(() => latestReadings(this.unit_no), getRowsIfList<MeterReading>),
  )
  readonly reading = this.addController(
    new LoadedRecord(
      () => UnitMeter.loadMeter({ unit_no: this.unit_no }),
      ({ data }) => ((data as Meter | undefined)?.unit_no ? (data as Meter) : undefined),
    ),
  )
  /** Unlike the meter screen, it never forces the switch. */
  readonly power = this.addController(new SwitchController(() => this.reading.value, {}))

  /** None for a meter that is neither up nor down. */
  get action(): SwitchAction | undefined {
    return OPPOSITE[this.reading.value?.status ?? '']
  }

  async open(unit: string): Promise<void> {
    this.unit_no = unit
    await Promise.all([this.reading.load(), this.mtrRdg.load()])
  }

  async startStopRealMeter(): Promise<void> {
    if (this.action) await this.power.startStopRealMeter(this.reading.value!, this.action)
  }
}
