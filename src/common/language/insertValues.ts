/** Replaces the placeholders in a text, whose position depends on the language: fill('Page {page}', { page: 2 }). */
export function insertValues(text: string, values: Record<string, string | number>): string {
  return text.replace(/\{(\w+)\}/g, (placeholder, name: string) => String(values[name] ?? placeholder))
}
