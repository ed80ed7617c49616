import type { MeterStatus } from '@/admin/meters/meterRecord'
import { isDemoSociety, UnitMeter, type SwitchAction } from '@/admin/meters/UnitMeter'
import { isNoError, isSuccess } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/Loaded'
import { getSignedInUser } from '@/common/session/session'
import { askQuestion } from '@/common/ui/dialogs/ask'

const ownMeter = () => ({ unit_no: getSignedInUser().flat_no ?? '' })

/** A resident's own meter: its last reading, its status and its switch. */
export class OwnMeterController extends Controller {
  mtrStatus?: MeterStatus
  readonly readings = this.addController(
    new LoadedRecord(
      () => UnitMeter.lastReading(ownMeter()),
      ({ data }) => data,
    ),
  )

  override start(): void {
    void this.readings.load()
    void this.loadMeterStatus()
  }

  async loadMeterStatus(): Promise<void> {
    const reply = await this.acceptedReply('status', UnitMeter.status(ownMeter()), { isAccepted: isSuccess })
    if (reply) this.mtrStatus = reply.data
  }

  startMeter(): Promise<void> {
    return this.switch('START', LANG.REQUEST_FOR_START_METER)
  }

  async stopMeter(): Promise<void> {
    const question = {
      heading: LANG.TITLE_WAR,
      lines: [LANG.STOP_OWN_METER_QUESTION],
      okLabel: LANG.STOP,
      isDangerous: true,
    }
    if (await askQuestion(question)) await this.switch('STOP', LANG.REQUEST_FOR_STOP_METER)
  }

  startMeterDemo(): Promise<void> {
    return this.switchDemo('startmeterdemo')
  }

  stopMeterDemo(): Promise<void> {
    return this.switchDemo('stopmeterdemo')
  }

  private async switch(action: SwitchAction, remarks: string): Promise<void> {
    await this.sendWrite('switch', () => UnitMeter.switch(ownMeter(), action, { remarks }), { isAccepted: isNoError })
  }

  private async switchDemo(call: 'startmeterdemo' | 'stopmeterdemo'): Promise<void> {
    if (!isDemoSociety()) return
    const reply = await this.sendWrite('switch', () => UnitMeter.switchDemo(ownMeter(), call), {
      isAccepted: isNoError,
      successText: LANG.REQUEST_SEND_SUCCESSFULLY,
      failureText: LANG.REQUEST_FAILED_TRY_AGAIN,
      place: 'snackbar',
    })
    if (reply) await this.loadMeterStatus()
  }
}
