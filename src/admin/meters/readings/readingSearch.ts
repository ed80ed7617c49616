import { getCurrYM } from '@/common/format/billingMonths'
import { today } from '@/common/format/dates'
import { encodedPath, type Query } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { meterType } from '@/common/society/fixedTables'
import { globalCons } from '@/common/society/globalCons'
import { getUnitLevelChoices } from '@/common/ui/inputs/unitChoice'
import { createNamedPeriodInputs, type HeaderKind, type NamedInput } from '@/common/ui/search/headerSearch'
import { hasMultipleMeters, getMeterTypeName } from '../meterRecord'
import type { MeterReading } from '../readingRecord'
import { addFieldsToRows } from '../meterReplies'

export interface ReadingInputs {
  Unit?: string
  Meter?: number
  /** The beginning of the unit numbers, for example "A-" for all units in tower A. */
  Text?: string
  From?: string
  To?: string
  /** The `_ID` of an asset or of a category. */
  Asset?: string | number
  Export?: boolean
}

export type ReadingSearch = ReadingInputs & { kind: string }

const getAssetChoices = () => [
  ...Object.entries(globalCons.asset_categories ?? {}).map(([value, { Name }]) => ({
    value,
    label: `${Name} - ${LANG.CATEGORY}`,
  })),
  ...Object.entries(globalCons.assets ?? {}).map(([value, { Name, loc }]) => ({
    value,
    label: [Name, loc].filter(Boolean).join(' - '),
  })),
]

export function getSearchKinds(): HeaderKind[] {
  const meterInputs: NamedInput[] = hasMultipleMeters()
    ? [{ name: 'Meter', type: 'choice', label: LANG.METER_TYPE, choices: meterType, placeholder: getMeterTypeName() }]
    : []
  const unitInput: NamedInput = {
    name: 'Unit',
    type: 'choice',
    choices: getUnitLevelChoices('unit'),
    searchesOnChange: true,
  }
  const textInput: NamedInput = { name: 'Text', type: 'text', label: LANG.CLUSTER_TOWER }
  const assetInput: NamedInput = { name: 'Asset', type: 'choice', choices: getAssetChoices() }
  return [
    { kind: 'Flat', label: LANG.UNIT_NO, inputs: [unitInput, ...meterInputs] },
    {
      kind: 'Period',
      label: LANG.BETWEEN_DATES,
      inputs: [textInput, ...createNamedPeriodInputs(), ...meterInputs],
      canExport: true,
    },
    { kind: 'Asset', label: LANG.ASSET, inputs: [assetInput, ...createNamedPeriodInputs(), ...meterInputs] },
  ]
}

export function getInitialSearch(): ReadingSearch | undefined {
  const [tower] = getUnitLevelChoices('tower')
  return tower && { kind: 'Period', Text: String(tower.value), From: `${getCurrYM()}-01`, To: today() }
}

function createAssetOrCategoryQuery(id?: string | number): Query {
  if (id === undefined) return {}
  return globalCons.asset_categories?.[id] ? { category_id: id } : { resource_no: id }
}

function getSearchPathAndQuery({
  kind,
  Unit = '',
  Text = '',
  From,
  To,
  Asset,
}: ReadingSearch): [path: string, query?: Query] {
  if (kind === 'Text') return [encodedPath`unitlike/${Text}`]
  if (kind === 'Period') return [encodedPath`unitlike/${Text}/readingsDate`, { fromDate: From, toDate: To }]
  if (kind === 'Asset')
    return ['meterresource/readings', { from_date: From, to_date: To, ...createAssetOrCategoryQuery(Asset) }]
  return [encodedPath`unit/${Unit}/readings`]
}

/** Adds the searched meter type to each row, because a request to delete a reading must contain the type. */
export async function getData(search: ReadingSearch, page_no: number, per_page: number) {
  const [path, searchQuery] = getSearchPathAndQuery(search)
  const METER_NO_TYPE = search.Meter ?? 0
  const query = { ...searchQuery, per_page, page_no, METER_NO_TYPE }
  const reply = await DataService.getMeterRequest<ApiReply<MeterReading[]>>(DataService.societyPath(path), query)
  return addFieldsToRows(reply, () => ({ METER_NO_TYPE }))
}

export const createExportQuery = ({ Meter = 0, From, To, Unit, Text }: ReadingInputs, per_page: number): Query => ({
  export: 1,
  METER_NO_TYPE: Meter,
  from: From,
  to: To,
  unit_like: Unit || Text || '',
  per_page,
  page_no: 1,
})
