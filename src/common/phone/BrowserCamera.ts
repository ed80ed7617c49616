import type { Camera } from './Camera'
import { fitSize, toJpeg } from './jpeg'

const PHOTO_SIDE = 640

const SHARP: MediaTrackConstraints = {
  width: { min: 1280, ideal: 1920, max: 2560 },
  height: { min: 720, ideal: 1080, max: 1440 },
}

/** The browser's own camera, shown in a video element. It starts with the back camera where there is one. */
export class BrowserCamera implements Camera {
  private stream?: MediaStream
  private deviceId?: string
  /** Counts starts and stops, since a stream can arrive long after it was wanted: the person has to allow it first. */
  private turn = 0

  constructor(
    private readonly video: HTMLVideoElement,
    private readonly size = SHARP,
  ) {}

  start(): Promise<void> {
    return this.open((cameras) => cameras.findLast(({ label }) => /back/i.test(label)) ?? cameras.at(-1))
  }

  switchCamera(): Promise<void> {
    return this.open((cameras) => {
      const current = cameras.findIndex(({ deviceId }) => deviceId === this.deviceId)
      return cameras[(current + 1) % cameras.length]
    })
  }

  async takePicture(): Promise<string> {
    const { videoWidth, videoHeight } = this.video
    if (!videoWidth) throw new Error('The camera shows no picture yet.')
    return toJpeg(this.video, fitSize(videoWidth, videoHeight, PHOTO_SIDE))
  }

  stop(): void {
    this.turn++
    release(this.stream)
    this.stream = undefined
  }

  private async open(pick: (cameras: MediaDeviceInfo[]) => MediaDeviceInfo | undefined): Promise<void> {
    this.stop()
    const turn = this.turn
    const devices = await navigator.mediaDevices.enumerateDevices()
    if (turn !== this.turn) return
    this.deviceId = pick(devices.filter(({ kind, deviceId }) => kind === 'videoinput' && deviceId))?.deviceId

    // Until the person has allowed the camera, the browser names none.
    const which = this.deviceId ? { deviceId: { exact: this.deviceId } } : { facingMode: 'environment' }
    const stream = await navigator.mediaDevices.getUserMedia({ audio: false, video: { ...this.size, ...which } })
    if (turn !== this.turn) return release(stream)
    this.deviceId ??= stream.getVideoTracks()[0]?.getSettings().deviceId
    this.video.srcObject = this.stream = stream
  }
}

const release = (stream?: MediaStream) => stream?.getTracks().forEach((track) => track.stop())
