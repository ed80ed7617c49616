import { BrowserCamera } from './BrowserCamera'
import type { Camera } from './Camera'
import { waitForPhoneBridge } from './device'
import { PreviewCamera } from './PreviewCamera'

export async function createCamera(getVideo: () => HTMLVideoElement): Promise<Camera> {
  const preview = (await waitForPhoneBridge())?.preview
  return preview ? new PreviewCamera(preview) : new BrowserCamera(getVideo())
}
