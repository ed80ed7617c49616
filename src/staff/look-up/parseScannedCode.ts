export interface ScannedObject {
  kind: 'asset' | 'location'
  uuid: string
}

/** Printed labels contain "<address>-/<site>=AS=<uuid>" for an asset, and "=LC=" for a location. */
export function parseScannedCode(scanned: string): ScannedObject {
  const parts = scanned.split('=')
  const text = (parts.length === 3 ? parts.slice(1).join('') : scanned).trim()

  // "ASSET" begins with "AS", so the order matters.
  if (text.startsWith('LOCATION')) return { kind: 'location', uuid: text.replace('LOCATION::', '') }
  if (text.startsWith('ASSET')) return { kind: 'asset', uuid: text.replace('ASSET::', '') }
  if (text.startsWith('AS')) return { kind: 'asset', uuid: text.slice(2) }
  if (text.startsWith('LC')) return { kind: 'location', uuid: text.slice(2) }
  return { kind: 'asset', uuid: text }
}
