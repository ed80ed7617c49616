// The consolidated report. It knows no shell and no session, since it is also shown to whoever opens its link.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { encodedPath } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { getRowsIfList, LoadedRecord } from '@/common/screen/Loaded'
import { periodPath, type Period } from './period'

export const createConsolidatedReport = (asked: () => Period & { societyId: number | string }) =>
  new LoadedRecord(
    () => {
      const path = encodedPath`getCurrentConsolidatedComplaintReport/${asked().societyId}` + periodPath(asked())
      return DataService.getRequest<ApiReply & { detail?: Complaint[] }>(path)
    },
    ({ detail }) => getRowsIfList<Complaint>(detail),
    [],
  )
