/** "Acme 2" becomes "Acme 3", and "Acme" becomes "Acme 1". */
function countedOn(name: string): string {
  const [, before, number] = /^(.* |)(\d+)[^ ]*$/s.exec(name) ?? []
  return number ? `${before}${BigInt(number) + 1n}` : `${name} 1`
}

/** What a copy is called until somebody names it. */
export const proposeCopyName = (source: string) => (/ COPY( |$)/.test(source) ? countedOn(source) : `${source} COPY`)

export const findUnusedName = (name: string, taken: readonly string[]): string =>
  taken.includes(name) ? findUnusedName(countedOn(name), taken) : name
