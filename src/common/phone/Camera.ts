/** A live picture from which photos are taken. */
export interface Camera {
  start(): Promise<void>
  switchCamera(): Promise<void>
  /** A JPEG data URL. */
  takePicture(): Promise<string>
  /** Releases the camera, also one that is still starting. */
  stop(): void
}
