import type { Charge } from '@/admin/books/charge'
import { LANG } from '@/common/language/texts'
import type { Check } from '@/common/ui/inputs/checks'
import type { Answers, Fields } from '@/common/ui/inputs/fields'
import { toChoices } from '@/common/ui/inputs/selection'

/**
 * The account on which a credit or debit note is booked. A payment can also have such an account: the one to which the
 * money was paid.
 */
export interface NoteAccount {
  id: number
  type: 'DR' | 'CR'
  name: string
  gl_code?: string | null
  hsn_code?: string | null
}

export function createAccountFromCharge(
  account: Pick<NoteAccount, 'type'>,
  { id, name, gl_code, sac_code }: Charge,
): NoteAccount {
  return { ...account, id, name, gl_code, hsn_code: sac_code }
}

export const NOTE_TYPE_LABELS = { DR: LANG.DEBIT, CR: LANG.CREDIT }

export const NOTE_ACCOUNT_FIELDS = {
  gl_code: { type: 'text', label: LANG.GL_CODE },
  type: {
    type: 'choice',
    label: LANG.TYPE,
    choices: toChoices(NOTE_TYPE_LABELS),
  },
  name: { type: 'text', label: LANG.NAME },
} satisfies Fields

export type NoteAccountForm = Answers<typeof NOTE_ACCOUNT_FIELDS>

export const validateAddPaymentsAccount = ({ gl_code, type, name }: NoteAccountForm): Check[] => [
  [!gl_code, LANG.PLEASE_GIVE_VALID_GL_CODE, 'gl_code'],
  [!type, LANG.PLEASE_GIVE_VALID_TYPE, 'type'],
  [!name, LANG.PLEASE_ENTER_NAME, 'name'],
]
