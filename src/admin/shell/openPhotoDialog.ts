import { openDialog } from '@/common/ui/dialogs/openDialog'
import type { ProfileController } from './ProfileController'

/** After a save, the profile is reloaded, so that the header shows the new photo. */
export const openPhotoDialog = (profile: ProfileController) =>
  openDialog(
    () => import('../settings/pictures/PhotoDialog.vue'),
    { onSaved: profile.updateUserProfile },
    { size: 'sm' },
  )
