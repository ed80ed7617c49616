// The parameters of a stored report, and the query string that runs it.
import { parseJsonList } from '@/common/format/parseJson'
import { titlecase } from '@/common/format/wording'

/** A report that the society has created. The record has more fields, which are sent back unchanged. */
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
  /** The label of the input. A parameter without a label has no input. */
  param_name_desc?: string
}

export type ReportRun = StoredReport & { param: Parameter[] }

const INPUT_TYPES: Record<string, Parameter['type']> = { date: 'date', integer: 'number', string: 'text' }

export function parseParameters({ parameter }: StoredReport, societyId: number): Parameter[] {
  return parseJsonList<Parameter>(parameter).map((one) => {
    const type = INPUT_TYPES[String(one.data_type).toLowerCase()]
    if (one.param_name === '@society_id') return { ...one, type, value: societyId }
    return { ...one, type, param_name_desc: titlecase(String(one.param_name).slice(1).replace('_', ' ')) }
  })
}

export const needsInput = ({ param_name_desc }: Parameter) => Boolean(param_name_desc)

export const isValueMissing = ({ value, type }: Parameter) => value == null || (type === 'date' && !value)

function toQueryPairs(name: string, value: unknown): string[][] {
  if (!value || typeof value !== 'object') return [[name, String(value ?? '')]]
  return Object.entries(value).flatMap(([key, nestedValue]) => toQueryPairs(`${name}[${key}]`, nestedValue))
}

/** Creates a query string. Nested keys are in brackets: param[0][value]=… */
export function createReportQuery({ name, parameter, ...rest }: ReportRun): string {
  return String(new URLSearchParams(Object.entries(rest).flatMap(([key, value]) => toQueryPairs(key, value))))
}
