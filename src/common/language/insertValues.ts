/** Replaces each placeholder in a text by its value: `insertValues('Page {page}', { page: 2 })`. */
export function insertValues(text: string, values: Record<string, string | number>): string {
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) => String(values[name] ?? placeholder))
}
