import { getCurrYM } from '@/common/format/billingMonths'
import { today } from '@/common/format/dates'
import { encodedPath, type Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { meterType } from '@/common/society/fixedTables'
import { globalCons } from '@/common/society/globalCons'
import { getLevelChoices } from '@/common/ui/inputs/unitChoice'
import { createNamedPeriodInputs, type HeaderKind, type NamedInput } from '@/common/ui/search/headerSearch'
import { hasMultiMeter, meterTypeName } from '../meterRecord'
import type { MeterReading } from '../readingRecord'
import { withInRows } from '../replies'

export interface ReadingInputs {
  Unit?: string
  Meter?: number
  /** How the units' numbers begin. */
  Text?: string
  From?: string
  To?: string
  /** The `_ID` of an asset or of a category. */
  Asset?: string | number
  Export?: boolean
}

export type ReadingSearch = ReadingInputs & { kind: string }

const assetChoices = () => [
  ...Object.entries(globalCons.asset_categories ?? {}).map(([value, { Name }]) => ({
    value,
    label: `${Name} - ${LANG.CATEGORY}`,
  })),
  ...Object.entries(globalCons.assets ?? {}).map(([value, { Name, loc }]) => ({
    value,
    label: [Name, loc].filter(Boolean).join(' - '),
  })),
]

export function searchKinds(): HeaderKind[] {
  const meter: NamedInput[] = hasMultiMeter()
    ? [{ name: 'Meter', type: 'choice', label: LANG.METER_TYPE, choices: meterType, placeholder: meterTypeName() }]
    : []
  const unit: NamedInput = { name: 'Unit', type: 'choice', choices: getLevelChoices('unit'), searchesOnChange: true }
  const text: NamedInput = { name: 'Text', type: 'text', label: LANG.CLUSTER_TOWER }
  const asset: NamedInput = { name: 'Asset', type: 'choice', choices: assetChoices() }
  return [
    { kind: 'Flat', label: LANG.UNIT_NO, inputs: [unit, ...meter] },
    {
      kind: 'Period',
      label: LANG.BETWEEN_DATES,
      inputs: [text, ...createNamedPeriodInputs(), ...meter],
      canExport: true,
    },
    { kind: 'Asset', label: LANG.ASSET, inputs: [asset, ...createNamedPeriodInputs(), ...meter] },
  ]
}

/** This month's readings of the first tower. */
export function firstSearch(): ReadingSearch | undefined {
  const [tower] = getLevelChoices('tower')
  return tower && { kind: 'Period', Text: String(tower.value), From: `${getCurrYM()}-01`, To: today() }
}

function assetQuery(id?: string | number): Query {
  if (id === undefined) return {}
  return globalCons.asset_categories?.[id] ? { category_id: id } : { resource_no: id }
}

function addressOf({ kind, Unit = '', Text = '', From, To, Asset }: ReadingSearch): [path: string, query?: Query] {
  if (kind === 'Text') return [encodedPath`unitlike/${Text}`]
  if (kind === 'Period') return [encodedPath`unitlike/${Text}/readingsDate`, { fromDate: From, toDate: To }]
  if (kind === 'Asset') return ['meterresource/readings', { from_date: From, to_date: To, ...assetQuery(Asset) }]
  return [encodedPath`unit/${Unit}/readings`]
}

/** Each row carries the meter type that listed it, so that a later search cannot turn a delete to another meter. */
export async function getData(search: ReadingSearch, page_no: number, per_page: number) {
  const [path, own] = addressOf(search)
  const METER_NO_TYPE = search.Meter ?? 0
  const query = { ...own, per_page, page_no, METER_NO_TYPE }
  const reply = await DataService.getMeterRequest<ApiReply<MeterReading[]>>(DataService.societyPath(path), query)
  return withInRows(reply, () => ({ METER_NO_TYPE }))
}

export const exportQuery = ({ Meter = 0, From, To, Unit, Text }: ReadingInputs, per_page: number): Query => ({
  export: 1,
  METER_NO_TYPE: Meter,
  from: From,
  to: To,
  unit_like: Unit || Text || '',
  per_page,
  page_no: 1,
})
