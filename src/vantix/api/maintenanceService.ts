// Calls are data: a service is a table with one row for each call.
//
//   getWoByUuid: get<WorkOrderBundle[], ByUuid>('v4/workorder', 'site_id')
//
// The types are the reply's `data` and the one record that the caller gives. That record is the query of a GET and
// the body of anything else. What follows the path is done to a copy of it, from left to right.
import { withQuery, type Query } from '@/common/http/address'
import type { ApiReply } from '@/common/http/reply'
import { request, type Method, type RequestOptions } from '@/common/http/request'
import { settings, type ServiceName } from '@/common/settings'
import { CONTEXT, withContext, type ContextName } from './context'

/** Below the service's base address. Where it holds a caller's value: ({ id }) => at`field/${id}`. */
export type Path<Given> = string | ((given: Given) => string)

/** A context value to add, or a function that gives the record another shape. */
export type Step<Given> = ContextName | ((given: Given) => object)

/** A call that does not know yet which service it goes to. */
export type Row<Given, Result> = (
  address: (path: string) => string,
) => (given: Given, options?: RequestOptions) => Result

/** A row from what is done with the call's address and its finished record. */
export function row<Given, Result>(
  path: Path<Given>,
  steps: Step<Given>[],
  send: (address: string, values: object, options?: RequestOptions) => Result,
): Row<Given, Result> {
  const take = (values: object, step: Step<Given>) =>
    typeof step === 'string' ? { ...values, ...CONTEXT[step]() } : step(values as Given)
  return (address) => (given, options) => {
    const values = steps.reduce<object>(take, Object.assign({}, given))
    return send(address(typeof path === 'string' ? path : path(given)), values, options)
  }
}

function exchange<Reply>(method: Method, address: string, values: object, options?: RequestOptions): Promise<Reply> {
  if (method === 'GET') return request(method, address, { query: values as Query, ...options })
  const isBodyless = method === 'DELETE' && !Object.keys(values).length
  return request(method, address, { body: isBodyless ? undefined : values, ...options })
}

const verb =
  (method: Method) =>
  <Data = unknown, Given = void>(path: Path<Given>, ...steps: Step<Given>[]) =>
    row(path, steps, (address, values, options) => exchange<ApiReply<Data>>(method, address, values, options))

export const get = verb('GET')
export const post = verb('POST')
export const put = verb('PUT')
export const deleteCall = verb('DELETE')

/** A read whose reply has no envelope. A refusal still comes in one: take lists out with `rowsOf`. */
export const getBare = <Reply, Given = void>(path: Path<Given>, ...steps: Step<Given>[]) =>
  row(path, steps, (address, values) => exchange<Reply | ApiReply<never>>('GET', address, values))

/** Makes tables for one of the hosted services. `inQuery` is added to the address of every call. */
export function serviceAt(base: ServiceName, inQuery?: ContextName) {
  const address = (path: string) => withQuery(settings[base] + withContext(path), inQuery && CONTEXT[inQuery]())
  return <Table extends Record<string, Row<never, unknown>>>(table: Table) =>
    Object.fromEntries(Object.entries(table).map(([name, call]) => [name, call(address)])) as {
      [Name in keyof Table]: ReturnType<Table[Name]>
    }
}

export const maintenanceService = serviceAt('PPM_SERVER_URL')
export const formService = serviceAt('FORM_SERVER_URL')
export const mainService = serviceAt('SERVER_URL', 'session')
