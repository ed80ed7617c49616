import { createFileChangedError } from '../http/changedFile'

export function readAsDataUrl(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(createFileChangedError(file))
    reader.readAsDataURL(file)
  })
}
