import { getYMD } from '@/common/format/calendarDays'
import { decoded } from '@/common/format/decoded'
import { isNoError, isSuccess, type ApiReply } from '@/common/http/reply'
import { fill } from '@/common/language/fill'
import { LANG } from '@/common/language/texts'
import { Controller } from '@/common/screen/Controller'
import { ask } from '@/common/ui/dialogs/ask'
import { showDetail } from '@/common/ui/dialogs/details'
import { isSameMeter, meterName, type Meter, type MeterKey, type MeterStatus } from '../meterRecord'
import { readingFacts } from '../readingRecord'
import { refusalOf } from '../replies'
import { hasDemoMeters, UnitMeter, type SwitchAction, type SwitchOptions } from '../UnitMeter'

const COMMAND = { accepted: isNoError, success: LANG.REQUEST_HAS_BEEN_SENT_SUCCESSFULLY, failure: refusalOf }

const bringsData = (reply: ApiReply) => isSuccess(reply) && Boolean(reply.data)

const keyOf = ({ unit_no, METER_NO_TYPE }: MeterKey): MeterKey => ({ unit_no, METER_NO_TYPE })

export const isDemoMeter = ({ status }: Meter) => hasDemoMeters() && (status === 'ON' || status === 'OFF')

/** Starts and stops meters, and keeps the status of the one on view up to date. */
export class SwitchController extends Controller {
  constructor(
    readonly shown: () => Meter | undefined,
    private readonly options: SwitchOptions = { force: 1 },
  ) {
    super()
  }

  /** A stop cuts somebody's power, so it asks first and names the meter. */
  async startStopRealMeter(meter: Meter, action: SwitchAction, phase?: string): Promise<void> {
    const name = phase ? `${meterName(meter)}, ${LANG.PHASE} ${phase}` : meterName(meter)
    const lines = [fill(LANG.STOP_METER_QUESTION, { meter: name })]
    if (action === 'STOP' && !(await ask({ heading: LANG.POWER_CUT, lines, ok: LANG.STOP, danger: true }))) return
    const request = () => UnitMeter.switch(meter, action, { ...this.options, phase })
    if (await this.send(`${action} ${name}`, request, COMMAND)) await this.getRealStatus(meter)
  }

  async startStopMeter(meter: Meter): Promise<void> {
    if (!isDemoMeter(meter)) return
    const request = () => UnitMeter.switchDemo(meter, meter.status === 'OFF' ? 'demostartmeter' : 'demostopmeter')
    if (await this.send('demo', request, COMMAND)) await this.getRealStatus(meter)
  }

  async getRealStatus(meter: MeterKey): Promise<void> {
    // Asking for a meter that has left the view would drop the reply for the one that is there now.
    if (!this.isShown(meter)) return
    const reply = await this.read('status', UnitMeter.status(keyOf(meter)), { accepted: bringsData })
    if (reply) this.takeStatus(meter, reply.data!)
  }

  /** A status that arrives after another meter was chosen is dropped. */
  takeStatus(meter: MeterKey, { status, data }: MeterStatus): void {
    if (this.isShown(meter)) Object.assign(this.shown()!, { status, data: decoded(data) ?? this.shown()!.data })
  }

  /** Shows what the unit's meter reads at this moment. */
  async openModal({ unit_no }: MeterKey): Promise<void> {
    const reply = await this.read('live', UnitMeter.liveReading({ unit_no }), { accepted: bringsData })
    if (!reply?.data) return
    const facts = readingFacts(reply.data, getYMD(reply.data.date_time)).filter(([, text]) => text)
    void showDetail(`${LANG.LIVE_READING} | ${unit_no}`, Object.fromEntries(facts))
  }

  private isShown(meter: MeterKey): boolean {
    const shown = this.shown()
    return Boolean(shown && isSameMeter(shown, meter))
  }
}
