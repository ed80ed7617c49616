import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Takes back issued goods and returns the new record. Without `issueUuid`, the person chooses the issue first. */
export const openReturnDialog = (issueUuid?: string) =>
  openDialog(() => import('./AddReturn.vue'), { issueUuid }, { size: 'lg' })
