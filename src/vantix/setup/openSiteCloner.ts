import { openDialog } from '@/common/ui/dialogs/openDialog'

export const openSiteCloner = () => openDialog(() => import('./SiteCloner.vue'), {}, { size: 'lg' })
