export interface ScannedObject {
  kind: 'asset' | 'location'
  uuid: string
}

/**
 * Printed labels contain, for example, "../public/-/12=AS=<uuid>" (an asset of site 12), "../public/-/12=LC=<uuid>" (a
 * location) or "LOCATION::<uuid>".
 */
export function parseScannedCode(scanned: string): ScannedObject {
  const parts = scanned.split('=')
  const text = (parts.length === 3 ? parts.slice(1).join('') : scanned).trim()

  // "ASSET" also begins with "AS", so it is checked first.
  if (text.startsWith('LOCATION')) return { kind: 'location', uuid: text.replace('LOCATION::', '') }
  if (text.startsWith('ASSET')) return { kind: 'asset', uuid: text.replace('ASSET::', '') }
  if (text.startsWith('AS')) return { kind: 'asset', uuid: text.slice(2) }
  if (text.startsWith('LC')) return { kind: 'location', uuid: text.slice(2) }
  return { kind: 'asset', uuid: text }
}
