/** The partner whose host serves the page: "acme" at acme.example.com. A host of one word is the operator's own. */
export function getSubDomain(host = location.hostname): string {
  return host.includes('.') ? host.slice(0, host.indexOf('.')) : 'dwellora'
}
