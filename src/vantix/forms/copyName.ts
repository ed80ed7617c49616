/** "Acme 2" becomes "Acme 3", and "Acme" becomes "Acme 1". */
function incrementOrAddNumber(name: string): string {
  const [, textBefore, number] = /^(.* |)(\d+)[^ ]*$/s.exec(name) ?? []
  return number ? `${textBefore}${BigInt(number) + 1n}` : `${name} 1`
}

/** Suggests a name for a copy: "Acme COPY" for "Acme", and "Acme COPY 1" for "Acme COPY". */
export const proposeCopyName = (source: string) =>
  / COPY( |$)/.test(source) ? incrementOrAddNumber(source) : `${source} COPY`

export const findUnusedName = (name: string, usedNames: readonly string[]): string =>
  usedNames.includes(name) ? findUnusedName(incrementOrAddNumber(name), usedNames) : name
