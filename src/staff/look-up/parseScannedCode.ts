export interface ScannedObject {
  kind: 'asset' | 'location'
  uuid: string
}

/** A printed label contains "<address>-/<site>=AS=<uuid>". For a location, it has "LC" in place of "AS". */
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
