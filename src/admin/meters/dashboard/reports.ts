import { DataService } from '@/common/http/DataService'
import { LANG } from '@/common/language/texts'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import { getUnitNumberPrefix } from '@/common/ui/inputs/unitChoice'
import type { Column } from '@/common/ui/lists/Column'

export interface ReadingError {
  flat_no?: string | null
  error_message?: string | null
}

type MeterRow = Partial<Record<'unit_no' | 'display_unit_no' | 'meter_no' | 'tp_uid' | 'site_code', string | null>>

export const getReadingErrors = (query: { date: string; unit_like: string; page_no?: number }) =>
  DataService.getRequest('report/meterreadingerrors', query)

export const READING_ERROR_COLUMNS: Column<ReadingError>[] = [
  { key: 'flat_no', label: LANG.UNIT_NO, text: (row) => row.flat_no || '-' },
  { key: 'error_message', label: LANG.REMARKS, wide: true },
]

export const openDataTableForReadingError = (date: string) =>
  showPagedTable<ReadingError>({
    heading: LANG.READING_ERROR_REPORT,
    columns: READING_ERROR_COLUMNS,
    unit: 'unit',
    isLoadedWhole: true,
    load: ({ units }, page_no) => getReadingErrors({ date, unit_like: getUnitNumberPrefix(units), page_no }),
  })

const openMeterReport = (heading: string, path: string, columns: Column<MeterRow>[]) =>
  showPagedTable<MeterRow>({
    heading,
    columns: [{ key: 'unit_no', label: LANG.UNIT_NO, text: (row) => row.unit_no || '-' }, ...columns],
    load: (_, page_no) => DataService.getMeterRequest(DataService.societyPath(path), { page_no }),
  })

export const openDataTableForIncompleteMeter = () =>
  openMeterReport(LANG.METER_ERROR_REPORT, 'meter/incomplete', [
    { key: 'meter_no', label: LANG.METER_NO },
    { key: 'tp_uid', label: LANG.METER_ID },
    { key: 'site_code', label: LANG.SITE_CODE },
  ])

export const openDataTableForMeterNotFound = () =>
  openMeterReport(LANG.METER_NOT_FOUND_REPORT, 'meter/notfound', [
    { key: 'display_unit_no', label: LANG.DISPLAY_UNIT_NO },
  ])
