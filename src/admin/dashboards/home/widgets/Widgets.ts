import { RefusedError, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import type { ChartState } from './charts'
import type { WidgetHost } from './WidgetHost'

/** The steps that most widgets take. Each step is given what the one before has made. */
interface WidgetSteps<Arguments extends unknown[], Prepared, Data, Rows> {
  /** The element that shows the chart. It names the request too. */
  chartId: string
  /** Turns the markup's arguments into what to ask for, and keeps that where the markup can read it. */
  prepare?: (...markupArguments: Arguments) => Prepared
  request: (prepared: Prepared) => Promise<unknown>
  /** Reads the reply, and leaves the figures that the markup shows. */
  handleReply: (reply: ApiReply<Data>, prepared: Prepared) => Rows
  createChart?: (rows: Rows, prepared: Prepared) => ChartState
}

/**
 * The base of a family of widgets. Markup reads, assigns and calls every member that a family adds, also a private
 * one, under its plain name; so helpers are functions of the module, and no field holds the session.
 * An operation that fails throws, and the box of the component that called it says so.
 */
export class Widgets extends Controller {
  constructor(protected readonly host: WidgetHost) {
    super()
  }

  /** Makes an operation of a table entry: `readonly woRatio = this.widget({ … })`. */
  protected createWidget<Data, Rows, Arguments extends unknown[] = [], Prepared = void>(
    steps: WidgetSteps<Arguments, Prepared, Data, Rows>,
  ): (...markupArguments: Arguments) => Promise<void> {
    return async (...given) => {
      const prepared = steps.prepare?.(...given) as Prepared
      const reply = await this.replyOrThrow<Data>(steps.chartId, steps.request(prepared))
      if (!reply) return
      const rows = steps.handleReply(reply, prepared)
      if (steps.createChart) this.drawChart(steps.chartId, steps.createChart(rows, prepared))
    }
  }

  /**
   * A read. A refusal or a failure is thrown; a bare reply arrives as `data`. Undefined: it was asked again under this
   * name, the home is gone, or the name begins with "chart_" and a position, and the dashboard was drawn anew.
   */
  protected replyOrThrow<Data>(name: string, request: Promise<unknown>): Promise<ApiReply<Data> | undefined> {
    return this.host.replyOrThrow<Data>(name, request)
  }

  /** The element with this id shows the chart, now or whenever it appears. */
  protected drawChart(id: string, chart: ChartState): void {
    this.host.charts.set(id, chart)
  }

  /** For what `start()` loads: no component has asked for it, so none is told when it is refused or fails. */
  protected loadInBackground(...loads: Promise<unknown>[]): void {
    for (const load of loads) load.catch((error) => error instanceof RefusedError || console.error(error))
  }
}
