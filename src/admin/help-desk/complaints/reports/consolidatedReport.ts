// This report works without a session, because people who are not signed in can open it through a link.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { getRowsIfList, LoadedRecord } from '@/common/screen/LoadedRecord'
import { toPeriodPath, type Period } from './period'

export const createConsolidatedReportLoader = (getSearch: () => Period & { societyId: number | string }) =>
  new LoadedRecord(
    () => {
      const path =
        encodedPath`getCurrentConsolidatedComplaintReport/${getSearch().societyId}` + toPeriodPath(getSearch())
      return DataService.getRequest<ApiReply & { detail?: Complaint[] }>(path)
    },
    ({ detail }) => getRowsIfList<Complaint>(detail),
    [],
  )
