import { parseJsonList } from '@/common/format/parseJson'
import { DataService } from '@/common/http/DataService'
import { isSuccess, type ApiReply } from '@/common/http/reply'
import { LANG } from '@/common/language/texts'
import { chooseFromList } from '@/common/ui/dialogs/choose'
import { popupMsg } from '@/common/ui/messages'

export interface UnitRemark {
  id: number
  remark: string
  flat_no: string
  user_id: number
  category?: { id: number; name?: string } | null
}

export async function openUnitRemarks(heading: string, flat_no: string | null | undefined): Promise<void> {
  if (!flat_no) return
  const reply = await DataService.postRequest<ApiReply<UnitRemark[]>>('unitremarks', { flat_no })
  const list = isSuccess(reply) ? parseJsonList(reply.data) : []
  if (!list.length) return popupMsg({ warning: LANG.REMARKS_NOT_FOUND })
  void chooseFromList({ heading, list, label: ({ remark }) => remark, detail: ({ category }) => category?.name })
}
