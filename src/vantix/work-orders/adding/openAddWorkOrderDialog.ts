import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { AddWorkOrderProps } from './AddWorkOrderController'

/** Returns the new work order. The lists on the page are updated automatically. */
export const openAddWorkOrderDialog = (props: AddWorkOrderProps) =>
  openDialog(() => import('./AddWorkOrder.vue'), props, { ignoresOutsideClick: true })
