/**
 * The partner whose host serves the page, such as "acme" for acme.example.com. A host without a dot is the operator's.
 */
export function getSubDomain(host = location.hostname): string {
  return host.includes('.') ? host.slice(0, host.indexOf('.')) : 'dwellora'
}
