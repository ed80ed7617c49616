// The hosts from which stored markup may load with an address that it makes up: another could read what is in it.
import { absolute, webAddress } from '../http/address'
import { SERVICES, settings } from '../settings'

/** This page's own, and those that the settings name. */
export function knownOrigins(): string[] {
  const addresses = ['.', settings.AWS_S3_URL, ...SERVICES.map((name) => settings[name])]
  return [...new Set(addresses.map((address) => new URL(address, location.href).origin))]
}

export const isOnKnownHost = (address: string) =>
  address.startsWith('data:') ||
  (webAddress(address) !== undefined && knownOrigins().includes(new URL(absolute(address)).origin))

/** Judged as the browser reads a style: it overlooks tabs and line breaks in an address, and resolves escapes. */
export const loadsFromKnownHosts = (style: string) =>
  !style.includes('\\') &&
  (style.replace(/[\t\n\f\r]/g, '').match(/(https?:|\/\/)[^\s"'()]*/gi) ?? []).every(isOnKnownHost)
