/**
 * The parameters of a link to a bill, receipt or complaint report. Only the service checks whether the key is valid.
 */
export type LinkParameters = Partial<
  Record<'uid' | 'id' | 'key' | 'sid' | 'billtype' | 'billtypecode' | 'startDate' | 'endDate', string>
>

const ROUTES = ['/bill', '/receipt', '/complaint-report'] as const

/** Parses an address such as "#/bill?uid=4&id=7&key=…". Any unknown route opens the complaint report. */
export function parseLink(hash: string): { route: (typeof ROUTES)[number]; link: LinkParameters } {
  const [, path, query] = /^#?([^?]*?)\/?(?:\?(.*))?$/s.exec(hash)!
  const parameters = [...new URLSearchParams(query)].filter(([, value]) => value)
  return { route: ROUTES.find((route) => route === path) ?? '/complaint-report', link: Object.fromEntries(parameters) }
}
