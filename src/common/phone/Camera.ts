export interface Camera {
  start(): Promise<void>
  switchCamera(): Promise<void>
  /** Returns a JPEG as a data URL. */
  takePicture(): Promise<string>
  /** Turns the camera off, even if it is still starting. */
  stop(): void
}
