import { BrowserCamera } from './BrowserCamera'
import type { Camera } from './Camera'
import { waitForDevice } from './device'
import { PreviewCamera } from './PreviewCamera'

/** The phone's preview where there is one; else the browser's camera, shown in the video element. */
export async function findCamera(video: () => HTMLVideoElement): Promise<Camera> {
  const preview = (await waitForDevice())?.preview
  return preview ? new PreviewCamera(preview) : new BrowserCamera(video())
}
