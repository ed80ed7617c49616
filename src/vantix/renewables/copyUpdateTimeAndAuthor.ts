import type { ApiReply } from '@/common/http/reply'
import type { PPMNode } from '../records/node'
import type { RecordEditor } from '../viewer/RecordEditor'

export function copyUpdateTimeAndAuthor<T extends PPMNode>(editor: RecordEditor<T>, { data }: ApiReply): void {
  const { updated_at, updated_by } = { ...editor.record, ...(data as Partial<PPMNode>) }
  editor.setRecordAndKeepEdits({ ...editor.record, updated_at, updated_by })
}
