import { RefusedError, type ApiReply } from '@/common/http/reply'
import { Controller } from '@/common/screen/Controller'
import type { ChartState } from './charts'
import type { WidgetHost } from './WidgetHost'

/** The steps that most widgets take. Each step is given what the one before has made. */
interface Widget<Given extends unknown[], Period, Data, Rows> {
  /** The element that shows the chart. It names the request too. */
  id: string
  /** Turns the markup's arguments into what to ask for, and keeps that where the markup can read it. */
  period?: (...given: Given) => Period
  request: (period: Period) => Promise<unknown>
  /** Reads the reply, and leaves the figures that the markup shows. */
  rows: (reply: ApiReply<Data>, period: Period) => Rows
  chart?: (rows: Rows, period: Period) => ChartState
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
  protected widget<Data, Rows, Given extends unknown[] = [], Period = void>(
    widget: Widget<Given, Period, Data, Rows>,
  ): (...given: Given) => Promise<void> {
    return async (...given) => {
      const period = widget.period?.(...given) as Period
      const reply = await this.fetch<Data>(widget.id, widget.request(period))
      if (!reply) return
      const rows = widget.rows(reply, period)
      if (widget.chart) this.draw(widget.id, widget.chart(rows, period))
    }
  }

  /**
   * A read. A refusal or a failure is thrown; a bare reply arrives as `data`. Undefined: it was asked again under this
   * name, the home is gone, or the name begins with "chart_" and a position, and the dashboard was drawn anew.
   */
  protected fetch<Data>(name: string, request: Promise<unknown>): Promise<ApiReply<Data> | undefined> {
    return this.host.fetch<Data>(name, request)
  }

  /** The element with this id shows the chart, now or whenever it appears. */
  protected draw(id: string, chart: ChartState): void {
    this.host.charts.set(id, chart)
  }

  /** For what `start()` loads: no component has asked for it, so none is told when it is refused or fails. */
  protected unasked(...loads: Promise<unknown>[]): void {
    for (const load of loads) load.catch((error) => error instanceof RefusedError || console.error(error))
  }
}
