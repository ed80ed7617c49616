import type { Camera } from './Camera'
import { limitSize, pictureToJpegUrl } from './jpeg'

const MAX_PHOTO_SIDE = 640

const HIGH_RESOLUTION: MediaTrackConstraints = {
  width: { min: 1280, ideal: 1920, max: 2560 },
  height: { min: 720, ideal: 1080, max: 1440 },
}

/** Shows the browser's camera in a video element. It starts with the back camera if there is one. */
export class BrowserCamera implements Camera {
  private stream?: MediaStream
  private deviceId?: string
  /** Counts the starts and stops, so that a stream that arrives after a stop is recognised and closed. */
  private attempt = 0

  constructor(
    private readonly video: HTMLVideoElement,
    private readonly resolution = HIGH_RESOLUTION,
  ) {}

  start(): Promise<void> {
    return this.openCamera((cameras) => cameras.findLast(({ label }) => /back/i.test(label)) ?? cameras.at(-1))
  }

  switchCamera(): Promise<void> {
    return this.openCamera((cameras) => {
      const current = cameras.findIndex(({ deviceId }) => deviceId === this.deviceId)
      return cameras[(current + 1) % cameras.length]
    })
  }

  async takePicture(): Promise<string> {
    const { videoWidth, videoHeight } = this.video
    if (!videoWidth) throw new Error('The camera shows no picture yet.')
    return pictureToJpegUrl(this.video, limitSize(videoWidth, videoHeight, MAX_PHOTO_SIDE))
  }

  stop(): void {
    this.attempt++
    stopStream(this.stream)
    this.stream = undefined
  }

  private async openCamera(chooseCamera: (cameras: MediaDeviceInfo[]) => MediaDeviceInfo | undefined): Promise<void> {
    this.stop()
    const attempt = this.attempt
    const devices = await navigator.mediaDevices.enumerateDevices()
    if (attempt !== this.attempt) return
    this.deviceId = chooseCamera(devices.filter(({ kind, deviceId }) => kind === 'videoinput' && deviceId))?.deviceId

    // The browser lists no cameras until the person has allowed their use. Without a list, ask for any back camera.
    const cameraConstraint = this.deviceId ? { deviceId: { exact: this.deviceId } } : { facingMode: 'environment' }
    const stream = await navigator.mediaDevices.getUserMedia({
      audio: false,
      video: { ...this.resolution, ...cameraConstraint },
    })
    if (attempt !== this.attempt) return stopStream(stream)
    this.deviceId ??= stream.getVideoTracks()[0]?.getSettings().deviceId
    this.video.srcObject = this.stream = stream
  }
}

const stopStream = (stream?: MediaStream) => stream?.getTracks().forEach((track) => track.stop())
