// The consolidated report. It knows no shell and no session, since it is also shown to whoever opens its link.
import type { Complaint } from '@/common/complaints/complaintRecord'
import { at } from '@/common/http/address'
import { DataService } from '@/common/http/DataService'
import type { ApiReply } from '@/common/http/reply'
import { listIn, Loaded } from '@/common/screen/Loaded'
import { periodPath, type Period } from './period'

export const consolidatedReport = (asked: () => Period & { societyId: number | string }) =>
  new Loaded(
    () => {
      const path = at`getCurrentConsolidatedComplaintReport/${asked().societyId}` + periodPath(asked())
      return DataService.getRequest<ApiReply & { detail?: Complaint[] }>(path)
    },
    ({ detail }) => listIn<Complaint>(detail),
    [],
  )
