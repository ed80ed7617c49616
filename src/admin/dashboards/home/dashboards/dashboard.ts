import { parseJsonList } from '@/common/format/decoded'
import { DataService } from '@/common/http/DataService'
import { getReplyMessage, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { deepCopy } from '@/common/screen/copy'

export type Id = number | string

/** A piece of markup in the catalogue. */
export interface ModuleComponent {
  id: Id
  name: string
  html?: string | null
  module_id?: Id
  /** The components of one module with the same code are versions of one another. */
  code?: Id | null
  /** 1 for a version in force, 0 for a draft. */
  active?: Id
}

export interface Module {
  id: Id
  name: string
  module_components?: ModuleComponent[]
}

/** The settings of one placed component. Their shape is the widget's own. */
export type Setup = Record<string, unknown>

/** The markup is looked up by `id` each time, so that a change in the catalogue reaches every dashboard. */
export interface DashboardComponent extends Omit<ModuleComponent, 'html'> {
  order?: Id
  societies?: string[]
  setup?: Setup
}

/** Whatever else the service sent travels back with it. */
export interface Dashboard {
  id?: Id
  name?: string
  description?: string | null
  is_default?: Id
  /** Missing in a new dashboard to which nothing was added yet. */
  components?: DashboardComponent[]
}

/** A copy, with its components as a list: the service may send them as JSON text. */
export function parseDashboard(sent: Dashboard): Dashboard {
  const components = parseJsonList(sent.components)
  return deepCopy({ ...sent, components })
}

export const isMarkedDefault = ({ is_default }: Dashboard) => Boolean(Number(is_default))

export const compareOrder = (one: DashboardComponent, other: DashboardComponent) =>
  (Number(one.order) || 0) - (Number(other.order) || 0)

/** With an `id` it replaces that dashboard; without, it creates one. */
export const postDashboard = (dashboard: Dashboard) => DataService.postDashboard('my/dashboard', dashboard)

export const getFailureText = (reply: ApiReply) => getReplyMessage(reply) ?? LANG.NOT_SAVED

export const getSuccessText = (reply: ApiReply) => getReplyMessage(reply) ?? LANG.SAVED_SUCCESSFULLY
