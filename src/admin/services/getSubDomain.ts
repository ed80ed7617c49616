/**
 * The name of the partner company that offers the app at this host, such as "acme" for acme.example.com. If the host
 * has no dot, such as "localhost", returns the app's own name.
 */
export function getSubDomain(host = location.hostname): string {
  return host.includes('.') ? host.slice(0, host.indexOf('.')) : 'dwellora'
}
