import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { ProfileController } from './ProfileController'

/** The dialog for the signed-in user's photo. The header follows a new one. */
export const changePhoto = (profile: ProfileController) =>
  openDialog(() => import('../settings/pictures/PhotoDialog.vue'), { saved: profile.updateUserProfile }, { size: 'sm' })
