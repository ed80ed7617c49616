/** Puts values into one of our own texts, where each language wants them: fill('Page {page}', { page: 2 }). */
export function fill(text: string, values: Record<string, string | number>): string {
  return text.replace(/\{(\w+)\}/g, (place, name: string) => String(values[name] ?? place))
}
