import { getConstantNameChoices } from '@/admin/blocks/constantNameChoices'
import { getStatusLabel } from '@/common/complaints/statuses'
import { LANG } from '@/common/language/texts'
import { getNameTable, type Names } from '@/common/society/globalCons'
import type { Answers, Fields } from '@/common/ui/inputs/fields'
import { PERIOD_FIELDS, type Period } from './period'

const LIST_FIELDS = ['cluster_list', 'tower_list', 'status_list', 'com_area_list', 'nature_list'] as const

const toNumericChoices = (names: Names) => Object.entries(names).map(([id, label]) => ({ value: Number(id), label }))
const getStatusChoices = () =>
  getConstantNameChoices('complaintstatus').map(({ value }) => ({ value, label: getStatusLabel(value) }))

export const createExportFields = ({ fromDate, toDate }: Period, natures: Names) =>
  ({
    fromDate: { ...PERIOD_FIELDS.fromDate, required: true, initialValue: fromDate },
    toDate: { ...PERIOD_FIELDS.toDate, required: true, initialValue: toDate },
    cluster_list: { type: 'many', label: LANG.CLUSTER, choices: getConstantNameChoices('block') },
    tower_list: { type: 'many', label: LANG.TOWER, choices: getConstantNameChoices('tower') },
    status_list: { type: 'many', label: LANG.STATUS, choices: getStatusChoices() },
    com_area_list: { type: 'many', label: LANG.COMMON_AREA, choices: toNumericChoices(getNameTable('commonarea')) },
    nature_list: { type: 'many', label: LANG.NATURE, choices: toNumericChoices(natures) },
    comment: { type: 'checkbox', label: LANG.INCLUDE_COMMENTS },
    includeClosed: { type: 'checkbox', label: LANG.INCLUDE_CLOSED },
  }) satisfies Fields

export const createExportQuery = (form: Answers<ReturnType<typeof createExportFields>>) => ({
  from: form.fromDate,
  to: form.toDate,
  ...Object.fromEntries(
    LIST_FIELDS.filter((name) => form[name].length).map((name) => [name, JSON.stringify(form[name])]),
  ),
  comment: form.comment ? 1 : undefined,
  include_closed: form.includeClosed ? 1 : undefined,
  export: 1,
})
