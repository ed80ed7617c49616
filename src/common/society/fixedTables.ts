import { LANG } from '../language/texts'

export const CONS = {
  ROLE_RESIDENT: 'resident',
  ROLE_ADMIN: 'admin',
  ROLE_MEMBER: 'member',
  ROLE_SUPERVISOR: 'supervisor',
  ROLE_GROUND_STAFF: 'groundstaff',
  /**
   * The `designation_name` of the role for employees of the company that runs this product. They don't belong to the
   * site's own staff.
   */
  DESIGNATION_BACKEND_ADMIN: 'Backend',
} as const

/** False for residents, for members, and for employees of the company that runs this product. */
export function isRoleNonResident(role?: { name?: string; designation_name?: string | null }): boolean {
  if (!role?.name || role.designation_name === CONS.DESIGNATION_BACKEND_ADMIN) return false
  return role.name !== CONS.ROLE_RESIDENT && role.name !== CONS.ROLE_MEMBER
}

/**
 * Constants for bill formats. The texts are the keys of the taxes in a bill line. The numbers (`…_ORD…`) give the order
 * of the lines on a printed bill.
 */
export const service_tax_constant = {
  SERVICE_TAX: 'service_tax',
  KKC: 'KKC',
  SBC: 'SBC',
  ED_REG: 'ED & REG Charges',
  CGST: 'CGST',
  SGST: 'SGST',
  IGST: 'IGST',
  BAL_ORD: 0,
  GRID_ORD: 1,
  DG_ORD: 2,
  FLOAD_ORD: 3,
  AHU_ORD_GRID: 6,
  AHU_ORD_DG: 7,
  CAM_ORD: 10,
  SCLUB_ORD: 11,
} as const

export const meterType = /* @__PURE__ */ Array.from({ length: 10 }, (_, value) => ({
  value,
  label: value ? `${LANG.METER} ${value + 1}` : LANG.DEFAULT_METER,
}))
