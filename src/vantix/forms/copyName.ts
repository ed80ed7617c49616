/** "Acme 2" becomes "Acme 3", and "Acme" becomes "Acme 1". */
function incrementNumber(name: string): string {
  const [, textBefore, number] = /^(.* |)(\d+)[^ ]*$/s.exec(name) ?? []
  return number ? `${textBefore}${BigInt(number) + 1n}` : `${name} 1`
}

/** Suggests a name for a copy: "Acme COPY" for "Acme", and "Acme COPY 1" for "Acme COPY". */
export const proposeCopyName = (source: string) =>
  / COPY( |$)/.test(source) ? incrementNumber(source) : `${source} COPY`

export const findUnusedName = (name: string, usedNames: readonly string[]): string =>
  usedNames.includes(name) ? findUnusedName(incrementNumber(name), usedNames) : name
