/** The partner who serves the page, such as "acme" for acme.example.com. Without a dot, it is the operator. */
export function getSubDomain(host = location.hostname): string {
  return host.includes('.') ? host.slice(0, host.indexOf('.')) : 'dwellora'
}
