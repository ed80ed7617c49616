// A stored report's parameters, and the query with which it is run.
import { parseJsonList } from '@/common/format/decoded'
import { titlecase } from '@/common/format/wording'

/** Its other fields go back as they came. */
export interface StoredReport {
  name: string
  /** JSON text of its parameters. */
  parameter?: string | null
}

export interface Parameter {
  /** Begins with "@". */
  param_name: string
  data_type?: string
  value?: string | number
  type?: 'date' | 'number' | 'text'
  /** The label. A parameter without one is not asked for. */
  param_name_desc?: string
}

export type ReportRun = StoredReport & { param: Parameter[] }

const TYPES: Record<string, Parameter['type']> = { date: 'date', integer: 'number', string: 'text' }

export function parametersOf({ parameter }: StoredReport, societyId: number): Parameter[] {
  return parseJsonList<Parameter>(parameter).map((one) => {
    const type = TYPES[String(one.data_type).toLowerCase()]
    if (one.param_name === '@society_id') return { ...one, type, value: societyId }
    return { ...one, type, param_name_desc: titlecase(String(one.param_name).slice(1).replace('_', ' ')) }
  })
}

export const isAsked = ({ param_name_desc }: Parameter) => Boolean(param_name_desc)

/** An empty text is a value, but a date input that was emptied holds none. */
export const isMissing = ({ value, type }: Parameter) => value == null || (type === 'date' && !value)

function pairsOf(name: string, value: unknown): string[][] {
  if (!value || typeof value !== 'object') return [[name, String(value ?? '')]]
  return Object.entries(value).flatMap(([key, inner]) => pairsOf(`${name}[${key}]`, inner))
}

/** Form-encoded, with what is nested in brackets: param[0][value]=… */
export function queryOf({ name, parameter, ...rest }: ReportRun): string {
  return String(new URLSearchParams(Object.entries(rest).flatMap(([key, value]) => pairsOf(key, value))))
}
