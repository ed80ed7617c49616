/** The number alone, as "9800000001" of "+91 98000-00001". */
export const normalizePhone = (typed: string) => typed.replace(/[\s-]/g, '').replace(/^(\+91|0)(?=\d{10}$)/, '')
