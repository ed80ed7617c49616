import type { MeterStatus } from '@/admin/meters/meterRecord'
import { hasDemoMeters, UnitMeter, type SwitchAction } from '@/admin/meters/UnitMeter'
import { isNoError, isSuccess } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { Loaded } from '@/common/screen/Loaded'
import { signedInUser } from '@/common/session/session'
import { ask } from '@/common/ui/dialogs/ask'

const ownMeter = () => ({ unit_no: signedInUser().flat_no ?? '' })

/** A resident's own meter: its last reading, its status and its switch. */
export class OwnMeterController extends Controller {
  mtrStatus?: MeterStatus
  readonly readings = this.has(
    new Loaded(
      () => UnitMeter.lastReading(ownMeter()),
      ({ data }) => data,
    ),
  )

  override start(): void {
    void this.readings.load()
    void this.loadMeterStatus()
  }

  async loadMeterStatus(): Promise<void> {
    const reply = await this.read('status', UnitMeter.status(ownMeter()), { accepted: isSuccess })
    if (reply) this.mtrStatus = reply.data
  }

  startMeter(): Promise<void> {
    return this.switch('START', LANG.REQUEST_FOR_START_METER)
  }

  async stopMeter(): Promise<void> {
    const question = { heading: LANG.TITLE_WAR, lines: [LANG.STOP_OWN_METER_QUESTION], ok: LANG.STOP, danger: true }
    if (await ask(question)) await this.switch('STOP', LANG.REQUEST_FOR_STOP_METER)
  }

  startMeterDemo(): Promise<void> {
    return this.switchDemo('startmeterdemo')
  }

  stopMeterDemo(): Promise<void> {
    return this.switchDemo('stopmeterdemo')
  }

  private async switch(action: SwitchAction, remarks: string): Promise<void> {
    await this.send('switch', () => UnitMeter.switch(ownMeter(), action, { remarks }), { accepted: isNoError })
  }

  private async switchDemo(call: 'startmeterdemo' | 'stopmeterdemo'): Promise<void> {
    if (!hasDemoMeters()) return
    const reply = await this.send('switch', () => UnitMeter.switchDemo(ownMeter(), call), {
      accepted: isNoError,
      success: LANG.REQUEST_SEND_SUCCESSFULLY,
      failure: LANG.REQUEST_FAILED_TRY_AGAIN,
      place: 'snackbar',
    })
    if (reply) await this.loadMeterStatus()
  }
}
