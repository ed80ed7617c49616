/** Hands the person a file: content made here, or what an address holds. */
export function download(content: Blob | string, name: string): void {
  const href = typeof content === 'string' ? content : URL.createObjectURL(content)
  const link = Object.assign(document.createElement('a'), { href, download: name })
  link.click()
  // Some browsers read the address only after the person has chosen a folder.
  if (href !== content) setTimeout(() => URL.revokeObjectURL(href), 60_000)
}
