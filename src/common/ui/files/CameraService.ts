import { openDialog } from '../dialogs/openDialog'

export const CameraService = {
  /** The camera, over the whole screen. Answers a JPEG data URL; undefined when it was closed without a picture. */
  openInAppCamera: () => openDialog(() => import('./Camera.vue'), {}, { stay: true }),
}
