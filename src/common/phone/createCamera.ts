import { BrowserCamera } from './BrowserCamera'
import type { Camera } from './Camera'
import { waitForPhoneBridge } from './device'
import { PreviewCamera } from './PreviewCamera'

/** Returns the phone's camera preview if there is one, or the browser's camera, shown in the video element. */
export async function createCamera(getVideo: () => HTMLVideoElement): Promise<Camera> {
  const preview = (await waitForPhoneBridge())?.preview
  return preview ? new PreviewCamera(preview) : new BrowserCamera(getVideo())
}
