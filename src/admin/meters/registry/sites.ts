// The sites where meters are installed. The vendor of a site's meters determines if they have one or three electrical
// phases.
import { parseJsonObject } from '@/common/format/parseJson'
import { isSameId } from '@/common/format/lookupMaps'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { showPagedTable } from '@/common/ui/dialogs/showPagedTable'
import type { Meter } from '../meterRecord'

export interface MeterSite {
  site_name?: string | null
  site_code: string
  /** The vendor: "CAPITAL", "RADIUS" ... */
  service?: string | null
}

/** The service may send the list as JSON text. If there are no sites, it sends the list alone, without a status. */
export async function getMeterSites(page_no?: number): Promise<ApiReply<MeterSite[]>> {
  const reply = await DataService.getMeterRequest(DataService.societyPath('getsitecode'), { page_no })
  return { ...reply, data: parseJsonObject<MeterSite[]>(Array.isArray(reply) ? reply : reply?.data) }
}

/**
 * Returns the meter's options and phases. At sites of the vendor "CAPITAL", a meter has three phases, otherwise one.
 * Phases that the meter already has keep their state.
 */
export function assignService({ site_code, data, m_status }: Partial<Meter>, sites: readonly MeterSite[] = []) {
  const isMultiPhase = sites.findLast((site) => isSameId(site.site_code, site_code))?.service === 'CAPITAL'
  const phases = isMultiPhase ? ['A', 'B', 'C'] : ['single']
  return {
    data: { ...parseJsonObject(data), multi_phase: Number(isMultiPhase) },
    m_status: m_status?.[phases[0]!] ? m_status : Object.fromEntries(phases.map((key) => [key, { s: null, u: null }])),
  }
}

export const openDataTableModalForSite = () =>
  showPagedTable<MeterSite>({
    heading: LANG.METER_SITE,
    columns: [
      { key: 'site_name', label: LANG.SITE, text: (site) => site.site_name || '-' },
      { key: 'site_code', label: LANG.SITE_CODE },
      { key: 'service', label: LANG.VENDOR },
    ],
    isLoadedWhole: true,
    load: (_, page) => getMeterSites(page),
  })
