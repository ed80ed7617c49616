import { markRaw, shallowReactive } from 'vue'
import { containsList, isSuccess, RefusedError, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { isForbiddenName } from '@/common/markup/values'
import { removeToken } from '@/common/markup/withoutToken'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/copy'
import type { AdminDashboardController } from '../AdminDashboardController'
import type { Setup } from '../dashboards/dashboard'
import type { ChartState } from './charts'
import { createComponentData } from './componentData'

/** A component's position in the dashboard, which its markup writes as `#index#`. */
export type Index = number

/** The reads and charts of a component that is known by its position: "chart_3", "chart_3_A". */
const POSITION_NAME = /^chart_\d/

const isApiReply = (reply: unknown): reply is ApiReply =>
  !Array.isArray(reply) && ['status', 'data'].some((key) => key in Object(reply))

const isAcceptedReply = (reply: unknown) =>
  !isApiReply(reply) || !reply.status || isSuccess(reply) || containsList(reply)

/** Markup cannot read a token that a reply repeats, but could have a widget store it where others can. */
const removeSecrets = (reply: unknown): unknown =>
  JSON.parse(removeToken(JSON.stringify(reply ?? null, (key, value) => (isForbiddenName(key) ? undefined : value))))

let pauseCount = 0

/** What the families of widgets share. Markup sees only what `BoardController` offers of it. */
export class WidgetHost extends Controller {
  /** By the id of the element that shows each. */
  readonly charts = shallowReactive(new Map<string, ChartState>())
  readonly _component_data = createComponentData()
  /** By position: what was typed, what came back, and the settings that are being edited. */
  dash_input: Record<Index, unknown> = {}
  dash_output: Record<Index, unknown> = {}
  dash_setup: Record<Index, Setup> = {}
  /** The names that markup makes up, such as `view3`. */
  markupVariables: Record<string, unknown> = {}
  private readonly widgetsByClass = markRaw(new Map<unknown, Controller>())
  private readonly requestNames = markRaw(new Set<string>())

  constructor(readonly home: AdminDashboardController) {
    super()
  }

  /** The one instance of a family, also for another family that needs it. */
  getWidgets<Group extends Controller>(Class: new (host: WidgetHost) => Group): Group {
    if (!this.widgetsByClass.has(Class)) this.widgetsByClass.set(Class, this.addController(new Class(this)))
    return this.widgetsByClass.get(Class) as Group
  }

  /** The settings that are being edited. They start as a copy of those stored with the component, or as `first`. */
  getSetup<WidgetSetup extends Setup>(index: Index, defaults: Setup = {}): WidgetSetup {
    this.dash_setup[index] ??= deepCopy({
      ...(this.home.shownDashboard.dashboardObj?.components?.[index]?.setup ?? defaults),
    })
    return this.dash_setup[index] as WidgetSetup
  }

  /** When a dashboard is drawn anew, no component may inherit from the one that held its position. */
  cleanDashboardObjs(): void {
    Object.assign(this, { dash_input: {}, dash_output: {}, dash_setup: {}, markupVariables: {} })
    const names = [...this.requestNames, ...this.charts.keys()].filter((name) => POSITION_NAME.test(name))
    this.cancelPending(...names)
    for (const name of names) this.charts.delete(name)
  }

  /** A wait between two reads of one name. False: it was asked again meanwhile. The timer ends with the home. */
  async waitBetweenRequests(name: string, ms: number): Promise<boolean> {
    const timer = new Promise<boolean>((resolve) => this.runLater(`pause ${++pauseCount}`, ms, () => resolve(true)))
    return Boolean(await this.latestResult(name, timer))
  }

  async replyOrThrow<Data>(name: string, request: Promise<unknown>): Promise<ApiReply<Data> | undefined> {
    this.requestNames.add(name)
    const outcome = await this.replyOrReason(name, request, isAcceptedReply)
    if (!outcome) return undefined
    if (outcome.reason) throw new RefusedError(outcome.reason)
    const reply = removeSecrets(outcome.reply)
    return (isApiReply(reply) ? { ...reply, data: reply.data ?? undefined } : { data: reply }) as ApiReply<Data>
  }

  /** A read of a list. No `data` is an empty one, and anything else a failure. */
  async rowsOrThrow<Row>(name: string, request: Promise<unknown>): Promise<Row[] | undefined> {
    const reply = await this.replyOrThrow(name, request)
    return reply && getRowsOrThrow<Row>(reply.data ?? [])
  }
}
