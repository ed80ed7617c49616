/** The name at the end of a path; undefined when it does not end in one with an extension. */
export const getFileName = (path: string | null | undefined) => path?.match(/[\w-]+\.\w+$/)?.[0]

/** What follows the last point; the whole text when it has none. */
export const getFileType = (name: string) => name.slice(name.lastIndexOf('.') + 1)

/** The extensions are given in lower case, without the point. */
export const hasExtension = (name: string, extensions: readonly string[]) =>
  name.includes('.') && extensions.includes(getFileType(name).toLowerCase())
