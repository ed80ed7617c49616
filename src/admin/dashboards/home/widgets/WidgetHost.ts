import { markRaw, shallowReactive } from 'vue'
import { containsList, isSuccess, RefusedError, getRowsOrThrow, type ApiReply } from '@/common/http/reply'
import { isForbiddenName } from '@/common/markup/values'
import { removeToken } from '@/common/markup/withoutToken'
import { Controller } from '@/common/screen/Controller'
import { deepCopy } from '@/common/screen/copy'
import type { AdminDashboardController } from '../AdminDashboardController'
import type { Setup } from '../dashboards/dashboard'
import type { ChartState } from './charts'
import { firstComponentData } from './componentData'

/** A component's position in the dashboard, which its markup writes as `#index#`. */
export type Index = number

/** The reads and charts of a component that is known by its position: "chart_3", "chart_3_A". */
const BY_POSITION = /^chart_\d/

const isEnvelope = (reply: unknown): reply is ApiReply =>
  !Array.isArray(reply) && ['status', 'data'].some((key) => key in Object(reply))

const isAnswer = (reply: unknown) => !isEnvelope(reply) || !reply.status || isSuccess(reply) || containsList(reply)

/** Markup cannot read a token that a reply repeats, but could have a widget store it where others can. */
const withoutSecrets = (reply: unknown): unknown =>
  JSON.parse(removeToken(JSON.stringify(reply ?? null, (key, value) => (isForbiddenName(key) ? undefined : value))))

let pauses = 0

/** What the families of widgets share. Markup sees only what `BoardController` offers of it. */
export class WidgetHost extends Controller {
  /** By the id of the element that shows each. */
  readonly charts = shallowReactive(new Map<string, ChartState>())
  readonly _component_data = firstComponentData()
  /** By position: what was typed, what came back, and the settings that are being edited. */
  dash_input: Record<Index, unknown> = {}
  dash_output: Record<Index, unknown> = {}
  dash_setup: Record<Index, Setup> = {}
  /** The names that markup makes up, such as `view3`. */
  spare: Record<string, unknown> = {}
  private readonly families = markRaw(new Map<unknown, Controller>())
  private readonly asked = markRaw(new Set<string>())

  constructor(readonly home: AdminDashboardController) {
    super()
  }

  /** The one instance of a family, also for another family that needs it. */
  family<Family extends Controller>(Class: new (host: WidgetHost) => Family): Family {
    if (!this.families.has(Class)) this.families.set(Class, this.addController(new Class(this)))
    return this.families.get(Class) as Family
  }

  /** The settings that are being edited. They start as a copy of those stored with the component, or as `first`. */
  setupOf<Own extends Setup>(index: Index, first: Setup = {}): Own {
    this.dash_setup[index] ??= deepCopy({ ...(this.home.shown.dashboardObj?.components?.[index]?.setup ?? first) })
    return this.dash_setup[index] as Own
  }

  /** When a dashboard is drawn anew, no component may inherit from the one that held its position. */
  cleanDashboardObjs(): void {
    Object.assign(this, { dash_input: {}, dash_output: {}, dash_setup: {}, spare: {} })
    const names = [...this.asked, ...this.charts.keys()].filter((name) => BY_POSITION.test(name))
    this.cancelPending(...names)
    for (const name of names) this.charts.delete(name)
  }

  /** A wait between two reads of one name. False: it was asked again meanwhile. The timer ends with the home. */
  async pause(name: string, ms: number): Promise<boolean> {
    const waited = new Promise<boolean>((resolve) => this.runLater(`pause ${++pauses}`, ms, () => resolve(true)))
    return Boolean(await this.latestResult(name, waited))
  }

  async fetch<Data>(name: string, request: Promise<unknown>): Promise<ApiReply<Data> | undefined> {
    this.asked.add(name)
    const outcome = await this.replyOrReason(name, request, isAnswer)
    if (!outcome) return undefined
    if (outcome.reason) throw new RefusedError(outcome.reason)
    const reply = withoutSecrets(outcome.reply)
    return (isEnvelope(reply) ? { ...reply, data: reply.data ?? undefined } : { data: reply }) as ApiReply<Data>
  }

  /** A read of a list. No `data` is an empty one, and anything else a failure. */
  async fetchRows<Row>(name: string, request: Promise<unknown>): Promise<Row[] | undefined> {
    const reply = await this.fetch(name, request)
    return reply && getRowsOrThrow<Row>(reply.data ?? [])
  }
}
