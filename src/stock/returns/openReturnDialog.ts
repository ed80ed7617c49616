import { openDialog } from '@/common/ui/dialogs/openDialog'

/**
 * Opens the dialog for the return of issued goods. Without `issueUuid`, the person first chooses the record of the
 * goods that were issued. Returns the new record of the return.
 */
export const openReturnDialog = (issueUuid?: string) =>
  openDialog(() => import('./AddReturn.vue'), { issueUuid }, { size: 'lg' })
