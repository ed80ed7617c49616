import { getYMD } from '@/common/format/calendarDays'
import { parseJsonObject } from '@/common/format/parseJson'
import { hasNoError, isSuccess, type ApiReply } from '@/common/http/reply'
import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { openPrompt } from '@/common/ui/dialogs/ask'
import { showDetail } from '@/common/ui/dialogs/details'
import { isSameMeter, getMeterName, type Meter, type MeterKey, type MeterStatus } from '../meterRecord'
import { getReadingFacts } from '../readingRecord'
import { getMeterRefusalReason } from '../meterReplies'
import { isDemoSociety, UnitMeterService, type SwitchAction, type SwitchOptions } from '../UnitMeterService'

const hasData = (reply: ApiReply) => isSuccess(reply) && Boolean(reply.data)

const toMeterKey = ({ unit_no, METER_NO_TYPE }: MeterKey): MeterKey => ({ unit_no, METER_NO_TYPE })

export const isDemoMeter = ({ status }: Meter) => isDemoSociety() && (status === 'ON' || status === 'OFF')

/** Starts and stops meters, and updates the status of the meter on screen. */
export class SwitchController extends Controller {
  constructor(
    readonly getShownMeter: () => Meter | undefined,
    private readonly switchOptions: SwitchOptions = { force: 1 },
  ) {
    super()
  }

  /** A stop cuts somebody's power, so the person must confirm it. The question names the meter. */
  async startStopRealMeter(meter: Meter, action: SwitchAction, phase?: string): Promise<void> {
    const name = phase ? `${getMeterName(meter)}, ${LANG.PHASE} ${phase}` : getMeterName(meter)
    const lines = [insertValues(LANG.STOP_METER_QUESTION, { meter: name })]
    if (
      action === 'STOP' &&
      !(await openPrompt({ heading: LANG.POWER_CUT, lines, okLabel: LANG.STOP, isDangerous: true }))
    )
      return
    const request = () => UnitMeterService.switchPower(meter, action, { ...this.switchOptions, phase })
    await this.sendCommand(`${action} ${name}`, meter, request)
  }

  async startStopMeter(meter: Meter): Promise<void> {
    if (!isDemoMeter(meter)) return
    const request = () =>
      UnitMeterService.switchDemoMeter(meter, meter.status === 'OFF' ? 'demostartmeter' : 'demostopmeter')
    await this.sendCommand('demo', meter, request)
  }

  async getRealStatus(meter: MeterKey): Promise<void> {
    // A request for a meter that is no longer shown would cancel the pending request for the shown one.
    if (!this.isMeterShown(meter)) return
    const status = await this.loadForShownMeter('status', UnitMeterService.loadStatus(toMeterKey(meter)))
    if (status) this.updateStatus(meter, status)
  }

  /** Ignores a status that arrives after the person has chosen another meter. */
  updateStatus(meter: MeterKey, { status, data }: MeterStatus): void {
    if (!this.isMeterShown(meter)) return
    // A pending request may return an older status than this one.
    this.cancelReadsAndTimers('status')
    Object.assign(this.getShownMeter()!, { status, data: parseJsonObject(data) ?? this.getShownMeter()!.data })
  }

  /** Shows the current reading of the unit's default meter. The request can't name another meter type. */
  async openModal({ unit_no }: MeterKey): Promise<void> {
    const reading = await this.loadForShownMeter('live', UnitMeterService.loadLiveReading({ unit_no }))
    if (!reading) return
    const facts = getReadingFacts(reading, getYMD(reading.date_time)).filter(([, text]) => text)
    void showDetail(`${LANG.LIVE_READING} | ${getMeterName({ unit_no })}`, Object.fromEntries(facts))
  }

  /** If another meter is on screen when the response arrives, the message names the meter that was switched. */
  private async sendCommand(name: string, meter: Meter, request: () => Promise<ApiReply>): Promise<void> {
    const addMeterName = (text: string) => (this.isMeterShown(meter) ? text : `${getMeterName(meter)}: ${text}`)
    const reply = await this.sendWrite(name, request, {
      isAccepted: hasNoError,
      successText: () => addMeterName(LANG.REQUEST_HAS_BEEN_SENT_SUCCESSFULLY),
      failureText: (reply) => addMeterName(getMeterRefusalReason(reply) ?? LANG.NOT_ACCEPTED),
      lostResponseText: `${getMeterName(meter)}: ${LANG.SWITCH_MAY_HAVE_ARRIVED}`,
    })
    if (reply) await this.getRealStatus(meter)
  }

  /**
   * Returns undefined and shows no error if the person has searched again meanwhile, even for the same meter. Error
   * messages name the meter, because another meter may be shown while they are still on screen.
   */
  private async loadForShownMeter<T>(name: string, request: Promise<ApiReply<T>>): Promise<T | undefined> {
    const requestedMeter = this.getShownMeter()
    const isOutdated = () => this.getShownMeter() !== requestedMeter
    const reply = await this.getAcceptedReply(name, request, {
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
