export type Role =
  'resident' | 'member' | 'tenant' | 'admin' | 'supervisor' | 'groundstaff' | 'master' | 'partner' | 'vendor'

/** A site's (society's) number. */
export type SiteId = number & { readonly kind: 'site id' }

/** The uuid of a site's maintenance record. Some requests expect it as `site_id`, others expect the site's number. */
export type SiteUuid = string & { readonly kind: 'site uuid' }

/** The signed-in user: the complete `data` of the sign-in reply. */
export interface SessionRecord {
  id: number
  api_token: string
  role: Role
  societyId: SiteId
  society_name: string
  name: string
  /** The name of the user's role group. "Backend" means employees of the company that runs this product. */
  designation_name: string
  permissions: string[]
  flat_no?: string | null
  tenant?: boolean
  email?: string
  phone_no?: string
  image_src?: string | null
  last_login?: { date: string } | null
  partner_name?: string
  desktop_id?: string
}

/** The sign-in page and the apps must use the same check. Otherwise, each could send the person back to the other. */
export function isSessionRecord(value: unknown): value is SessionRecord {
  const record = value as Partial<SessionRecord> | null | undefined
  return Boolean(record?.api_token && record.id && Array.isArray(record.permissions))
}
