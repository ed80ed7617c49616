import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Without a uuid, the person chooses the issue in the dialog. Returns the stored return. */
export const openReturnDialog = (issueUuid?: string) =>
  openDialog(() => import('./AddReturn.vue'), { issueUuid }, { size: 'lg' })
