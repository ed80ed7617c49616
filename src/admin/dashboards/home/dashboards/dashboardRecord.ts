import { parseJsonList } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { deepCopy } from '@/common/screen/deepCopy'

export type Id = number | string

/** A component in the catalogue from which dashboards are built. `html` is its HTML. */
export interface ModuleComponent {
  id: Id
  name: string
  html?: string | null
  module_id?: Id
  /** Components of the same module with the same code are versions of each other. */
  code?: Id | null
  /** 1 for the active version, 0 for a draft. */
  active?: Id
}

export interface Module {
  id: Id
  name: string
  module_components?: ModuleComponent[]
}

/** The settings of one component on a dashboard. Each type of component has its own fields. */
export type Setup = Record<string, unknown>

/** A component on a dashboard. Its HTML is in the catalogue, so that a change there applies to all dashboards. */
export interface DashboardComponent extends Omit<ModuleComponent, 'html'> {
  order?: Id
  societies?: string[]
  setup?: Setup
}

/** Other fields that the service sent are kept, and sent back with the next save. */
export interface Dashboard {
  id?: Id
  name?: string
  description?: string | null
  is_default?: Id
  /** Missing in a new dashboard to which nothing was added yet. */
  components?: DashboardComponent[]
}

/** Returns a copy in which `components` is a list. The service may send JSON text instead. */
export function parseDashboard(sent: Dashboard): Dashboard {
  const components = parseJsonList(sent.components)
  return deepCopy({ ...sent, components })
}

export const isMarkedDefault = ({ is_default }: Dashboard) => Boolean(Number(is_default))

export const compareByOrder = (one: DashboardComponent, other: DashboardComponent) =>
  (Number(one.order) || 0) - (Number(other.order) || 0)

/** Replaces the dashboard with this `id`. Without an `id`, it creates a new dashboard. */
export const postDashboard = (dashboard: Dashboard) => DataService.postDashboard('my/dashboard', dashboard)

export const getFailureText = (reply: ApiReply) => getReplyMessage(reply) ?? LANG.NOT_SAVED

export const getSuccessText = (reply: ApiReply) => getReplyMessage(reply) ?? LANG.SAVED_SUCCESSFULLY
