/**
 * The file name at the end of a path, such as "bill.pdf". The name consists only of the letters A to Z, digits, "_" and
 * "-", so "my bill.pdf" also becomes "bill.pdf". Returns undefined if the path doesn't end with such a name.
 */
export const getFileName = (path: string | null | undefined) => path?.match(/(?:^|[^\w-])([\w-]+\.\w+)$/)?.[1]

/** The text after the last dot, or the whole text if it has no dot. */
export const getFileType = (name: string) => name.slice(name.lastIndexOf('.') + 1)

/** Pass the extensions in lower case and without the dot. */
export const hasExtension = (name: string, extensions: readonly string[]) =>
  name.includes('.') && extensions.includes(getFileType(name).toLowerCase())

/** A name for storing a file, which begins with a random number: "Name plate.jpg" becomes "4711-Name_plate". */
export const createUploadName = ({ name }: Pick<File, 'name'>) =>
  `${Math.floor(Math.random() * 10_000) + 1}-${name.replace(/\s/g, '_').replace(/\.[^.]*$/, '')}`
