import { openDialog } from '../dialogs/openDialog'

const view = () => import('./Camera.vue')

export const CameraService = {
  /** The camera, over the whole screen. Answers a JPEG data URL; undefined when it was closed without a picture. */
  openInAppCamera: () => openDialog(view, {}, { ignoresOutsideClick: true }),

  /** Fetches the camera's code while there is a network, for a photo that may be taken where there is none. */
  prepare: () => void view().catch(console.warn),
}
