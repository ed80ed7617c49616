import { BrowserCamera } from './BrowserCamera'
import { deviceReady } from './device'
import { PreviewCamera } from './PreviewCamera'

/** A live picture from which photos are taken. */
export interface Camera {
  start(): Promise<void>
  switchCamera(): Promise<void>
  /** A JPEG data URL. */
  takePicture(): Promise<string>
  /** Releases the camera, also one that is still starting. */
  stop(): void
}

/** The phone's preview where there is one; else the browser's camera, shown in the video element. */
export async function findCamera(video: () => HTMLVideoElement): Promise<Camera> {
  const preview = (await deviceReady())?.preview
  return preview ? new PreviewCamera(preview) : new BrowserCamera(video())
}
