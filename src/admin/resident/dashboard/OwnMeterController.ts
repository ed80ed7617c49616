/*
 * Reads and switches the power meter of the signed-in user's own unit. The last reading and the
 * meter status load independently at the start. Real and demo switching go through separate
 * private methods but share one write key, and only an accepted demo switch loads the status
 * again.
 */
import type { MeterStatus } from '@/admin/meters/meterRecord'
import { isDemoSociety, UnitMeterService, type SwitchAction } from '@/admin/meters/UnitMeterService'
import { hasNoError, isSuccess } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { LoadedRecord } from '@/common/screen/LoadedRecord'
import { getSignedInUser } from '@/common/session/session'
import { openPrompt } from '@/common/ui/dialogs/ask'

/**
 * The unit is looked up anew for each request. A user without a unit yields an empty `unit_no`.
 */
const getOwnMeter = () => ({ unit_no: getSignedInUser().flat_no ?? '' })

export class OwnMeterController extends Controller {
  mtrStatus?: MeterStatus
  readonly lastReading = this.addController(
    new LoadedRecord(
      () => UnitMeterService.loadLastReading(getOwnMeter()),
      ({ data }) => data,
    ),
  )

  override start(): void {
    void this.lastReading.load()
    void this.loadMeterStatus()
  }

  async loadMeterStatus(): Promise<void> {
    const reply = await this.getAcceptedReply('status', UnitMeterService.loadStatus(getOwnMeter()), {
      isAccepted: isSuccess,
    })
    // Without an accepted reply, the previous status stays.
    if (reply) this.mtrStatus = reply.data
  }

  startMeter(): Promise<void> {
    return this.switchMeter('START', LANG.REQUEST_FOR_START_METER)
  }

  async stopMeter(): Promise<void> {
    const question = {
      heading: LANG.TITLE_WAR,
      lines: [LANG.STOP_OWN_METER_QUESTION],
      okLabel: LANG.STOP,
      isDangerous: true,
    }
    // Stopping cuts the power, so it needs a confirmation. Starting doesn't ask.
    if (await openPrompt(question)) await this.switchMeter('STOP', LANG.REQUEST_FOR_STOP_METER)
  }

  startMeterDemo(): Promise<void> {
    return this.switchDemoMeter('startmeterdemo')
  }

  stopMeterDemo(): Promise<void> {
    return this.switchDemoMeter('stopmeterdemo')
  }

  private async switchMeter(action: SwitchAction, remarks: string): Promise<void> {
    // The request is passed as a function, so `sendWrite` decides whether it is sent at all. Two
    // simultaneous calls of `startMeter` result in one request, and a change of the `switch` key
    // would have to keep that.
    await this.sendWrite('switch', () => UnitMeterService.switchPower(getOwnMeter(), action, { remarks }), {
      isAccepted: hasNoError,
    })
  }

  private async switchDemoMeter(path: 'startmeterdemo' | 'stopmeterdemo'): Promise<void> {
    // Outside the demo society, the call ends silently, before any request.
    if (!isDemoSociety()) return
    const reply = await this.sendWrite('switch', () => UnitMeterService.switchDemoMeter(getOwnMeter(), path), {
      isAccepted: hasNoError,
      successText: LANG.REQUEST_SEND_SUCCESSFULLY,
      failureText: LANG.REQUEST_FAILED_TRY_AGAIN,
      place: 'snackbar',
    })
    // The status is loaded only after the accepted write, so that it can reflect the switch.
    if (reply) await this.loadMeterStatus()
  }
}
