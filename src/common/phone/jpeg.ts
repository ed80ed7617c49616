// Photos travel as JPEG data URLs, made small enough for a slow connection.

export const toJpegAddress = (base64: string) => `data:image/jpeg;base64,${base64}`

/** Rejects what the browser cannot read as a picture. */
export async function loadPicture(src: string): Promise<HTMLImageElement> {
  const picture = Object.assign(new Image(), { src })
  await picture.decode()
  return picture
}

/** The size of a picture that is made no longer than `most` on either side. */
export function fitSize(width: number, height: number, most: number) {
  const scale = Math.min(1, most / Math.max(width, height))
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) }
}

export function toJpeg(picture: CanvasImageSource, size: { width: number; height: number }, quality?: number): string {
  const canvas = Object.assign(document.createElement('canvas'), size)
  const context = canvas.getContext('2d')!
  // JPEG has no transparency, and would make it black.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, size.width, size.height)
  context.imageSmoothingQuality = 'high'
  context.drawImage(picture, 0, 0, size.width, size.height)
  return canvas.toDataURL('image/jpeg', quality)
}
