import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { AddWorkOrderProps } from './AddWorkOrderController'

/** The add dialog. It answers the new work order or breakdown; the page's lists hear of it by themselves. */
export const openAddWorkOrderDialog = (props: AddWorkOrderProps) =>
  openDialog(() => import('./AddWorkOrder.vue'), props, { ignoresOutsideClick: true })
