/** What a link's query may hold. The key is only passed on: the service decides whether it fits. */
export type Link = Partial<
  Record<'uid' | 'id' | 'key' | 'sid' | 'billtype' | 'billtypecode' | 'startDate' | 'endDate', string>
>

const ROUTES = ['/bill', '/receipt', '/complaint-report'] as const

/** Reads "#/bill?uid=4&id=7&key=…". Any other route stands for the complaint report. */
export function parseLink(hash: string): { route: (typeof ROUTES)[number]; link: Link } {
  const [, path, query] = /^#?([^?]*?)\/?(?:\?(.*))?$/s.exec(hash)!
  const parameters = [...new URLSearchParams(query)].filter(([, value]) => value)
  return { route: ROUTES.find((route) => route === path) ?? '/complaint-report', link: Object.fromEntries(parameters) }
}
