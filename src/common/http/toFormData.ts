/**
 * Converts a record to a multipart form, in the order of its fields. Files stay files and all other values become text.
 * Undefined and null are left out.
 */
export function toFormData(record: object): FormData {
  const form = new FormData()
  for (const [name, value] of Object.entries(record)) {
    if (value != null) form.append(name, value instanceof Blob ? value : String(value))
  }
  return form
}
