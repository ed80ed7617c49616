import { openDialog } from '../dialogs/openDialog'

const loadCameraView = () => import('./Camera.vue')

export const CameraService = {
  /** Opens the camera over the whole screen. Returns a JPEG data URL, or undefined if no picture was taken. */
  openInAppCamera: () => openDialog(loadCameraView, {}, { ignoresOutsideClick: true }),

  /** Loads the camera's code in advance, because the person may take the photo in a place without a network. */
  preloadCamera: () => void loadCameraView().catch(console.warn),
}
