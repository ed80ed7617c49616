import { getYMD } from '@/common/format/calendarDays'
import { parseJsonObject } from '@/common/format/decoded'
import { isNoError, isSuccess, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { askQuestion } from '@/common/ui/dialogs/ask'
import { showDetail } from '@/common/ui/dialogs/details'
import { isSameMeter, getMeterName, type Meter, type MeterKey, type MeterStatus } from '../meterRecord'
import { getReadingFacts } from '../readingRecord'
import { getMeterRefusalReason } from '../replies'
import { isDemoSociety, UnitMeter, type SwitchAction, type SwitchOptions } from '../UnitMeter'

const hasData = (reply: ApiReply) => isSuccess(reply) && Boolean(reply.data)

const toMeterKey = ({ unit_no, METER_NO_TYPE }: MeterKey): MeterKey => ({ unit_no, METER_NO_TYPE })

export const isDemoMeter = ({ status }: Meter) => isDemoSociety() && (status === 'ON' || status === 'OFF')

/** Starts and stops meters, and keeps the status of the one on view up to date. */
export class SwitchController extends Controller {
  constructor(
    readonly getShownMeter: () => Meter | undefined,
    private readonly switchOptions: SwitchOptions = { force: 1 },
  ) {
    super()
  }

  /** A stop cuts somebody's power, so it asks first and names the meter. */
  async startStopRealMeter(meter: Meter, action: SwitchAction, phase?: string): Promise<void> {
    const name = phase ? `${getMeterName(meter)}, ${LANG.PHASE} ${phase}` : getMeterName(meter)
    const lines = [fill(LANG.STOP_METER_QUESTION, { meter: name })]
    if (
      action === 'STOP' &&
      !(await askQuestion({ heading: LANG.POWER_CUT, lines, okLabel: LANG.STOP, isDangerous: true }))
    )
      return
    const request = () => UnitMeter.switchPower(meter, action, { ...this.switchOptions, phase })
    await this.sendCommand(`${action} ${name}`, meter, request)
  }

  async startStopMeter(meter: Meter): Promise<void> {
    if (!isDemoMeter(meter)) return
    const request = () => UnitMeter.switchDemoMeter(meter, meter.status === 'OFF' ? 'demostartmeter' : 'demostopmeter')
    await this.sendCommand('demo', meter, request)
  }

  async getRealStatus(meter: MeterKey): Promise<void> {
    // Asking for a meter that has left the view would drop the reply for the one that is there now.
    if (!this.isMeterShown(meter)) return
    const status = await this.loadForShownMeter('status', UnitMeter.loadStatus(toMeterKey(meter)))
    if (status) this.updateStatus(meter, status)
  }

  /** A status that arrives after another meter was chosen is dropped. */
  updateStatus(meter: MeterKey, { status, data }: MeterStatus): void {
    if (!this.isMeterShown(meter)) return
    // A read that is still out may tell of the time before this status.
    this.cancelPending('status')
    Object.assign(this.getShownMeter()!, { status, data: parseJsonObject(data) ?? this.getShownMeter()!.data })
  }

  /** Shows what the unit's meter reads at this moment. The call takes no type, so it is that of the default meter. */
  async openModal({ unit_no }: MeterKey): Promise<void> {
    const reading = await this.loadForShownMeter('live', UnitMeter.loadLiveReading({ unit_no }))
    if (!reading) return
    const facts = getReadingFacts(reading, getYMD(reading.date_time)).filter(([, text]) => text)
    void showDetail(`${LANG.LIVE_READING} | ${getMeterName({ unit_no })}`, Object.fromEntries(facts))
  }

  /** An outcome that comes after its meter has left the view names it, so that it is not taken for the next one's. */
  private async sendCommand(name: string, meter: Meter, request: () => Promise<ApiReply>): Promise<void> {
    const addMeterName = (text: string) => (this.isMeterShown(meter) ? text : `${getMeterName(meter)}: ${text}`)
    const reply = await this.sendWrite(name, request, {
      isAccepted: isNoError,
      successText: () => addMeterName(LANG.REQUEST_HAS_BEEN_SENT_SUCCESSFULLY),
      failureText: (reply) => addMeterName(getMeterRefusalReason(reply) ?? LANG.NOT_ACCEPTED),
      lostResponseText: `${getMeterName(meter)}: ${LANG.SWITCH_MAY_HAVE_ARRIVED}`,
    })
    if (reply) await this.getRealStatus(meter)
  }

  /**
   * Any search since, also one for the same meter, drops the reply and leaves a refusal untold. A refusal names the
   * meter, since it stays on screen for a while and the next meter may be on view by then.
   */
  private async loadForShownMeter<T>(name: string, request: Promise<ApiReply<T>>): Promise<T | undefined> {
    const requestedMeter = this.getShownMeter()
    const isOutdated = () => this.getShownMeter() !== requestedMeter
    const reply = await this.acceptedReply(name, request, {
      isAccepted: (reply) => isOutdated() || hasData(reply),
      failureText: (reply) =>
        `${getMeterName(requestedMeter!)}: ${(!isSuccess(reply) && getMeterRefusalReason(reply)) || LANG.COULD_NOT_LOAD}`,
    })
    return isOutdated() ? undefined : reply?.data
  }

  private isMeterShown(meter: MeterKey): boolean {
    const shownMeter = this.getShownMeter()
    return Boolean(shownMeter && isSameMeter(shownMeter, meter))
  }
}
