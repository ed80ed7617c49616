import { openDialog } from '@/common/ui/dialogs/openDialog'

/** Against the issue of this uuid, or one that is chosen in the dialog. Undefined when it was dismissed. */
export const addReturn = (issue?: string) => openDialog(() => import('./AddReturn.vue'), { issue }, { size: 'lg' })
