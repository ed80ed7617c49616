/** The name at the end of a path; undefined when it does not end in one with an extension. */
export const getFileName = (path: string | null | undefined) => path?.match(/(?:^|[^\w-])([\w-]+\.\w+)$/)?.[1]

/** What follows the last point; the whole text when it has none. */
export const getFileType = (name: string) => name.slice(name.lastIndexOf('.') + 1)

/** The extensions are given in lower case, without the point. */
export const hasExtension = (name: string, extensions: readonly string[]) =>
  name.includes('.') && extensions.includes(getFileType(name).toLowerCase())

/** The name under which a file is stored: "Name plate.jpg" as, say, "4711-Name_plate". */
export const createUploadName = ({ name }: Pick<File, 'name'>) =>
  `${Math.floor(Math.random() * 10_000) + 1}-${name.replace(/\s/g, '_').replace(/\.[^.]*$/, '')}`
