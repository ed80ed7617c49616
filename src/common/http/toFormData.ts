export function toFormData(record: object): FormData {
  const form = new FormData()
  for (const [name, value] of Object.entries(record)) {
    if (value != null) form.append(name, value instanceof Blob ? value : String(value))
  }
  return form
}
