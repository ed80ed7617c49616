// The forms of groups, accounts and opening balances, and the bodies of their requests.
import { getAccountsByCategory, type Account, type AccountCategory, type AccountGroup } from '@/admin/books/account'
import { getYMD } from '@/common/format/calendarDays'
import { parseAmount } from '@/common/format/money'
import { LANG } from '@/common/language/texts'
import { stringifyJsonFields } from '@/common/society/jsonFields'
import type { Check } from '@/common/ui/inputs/checks'
import type { Answers, Field, Fields } from '@/common/ui/inputs/fields'
import { toIdChoices } from '@/common/ui/inputs/selection'
import { toAccountChoicesWithGroup, CATEGORIES, getGroupByCatg, getGroupName, groups } from '../chartOfAccounts'

const MAX_NAME_LENGTH = 60

export const createNameAndCodeChecks = (name: string, code: string, codeFieldName: string): Check[] => [
  [!name, LANG.LEDGER_NAME_REQUIRED, 'name'],
  [name.length > MAX_NAME_LENGTH, LANG.LEVEL_NAME_TOO_LONG, 'name'],
  [code.length > MAX_NAME_LENGTH, LANG.GL_CODE_TOO_LONG, codeFieldName],
]

const createNameField = (value?: string) =>
  ({ type: 'text', label: LANG.NAME, required: LANG.LEDGER_NAME_REQUIRED, initialValue: value ?? '' }) satisfies Field

const createCodeField = (value?: string | null) =>
  ({ type: 'text', label: LANG.GL_CODE, initialValue: value ?? '' }) satisfies Field

export const createCategoryField = (value?: AccountCategory) =>
  ({ type: 'choice', label: LANG.CATEGORY, choices: CATEGORIES, required: true, initialValue: value }) satisfies Field

export const createGroupFields = (group: Partial<AccountGroup>) =>
  ({
    name: createNameField(group.name),
    gl_code: createCodeField(group.gl_code),
    // The category of a stored group can't be changed, because the group's accounts would stay in the old category.
    category: { ...createCategoryField(group.category), disabled: Boolean(group.id) },
  }) satisfies Fields

export type GroupForm = Answers<ReturnType<typeof createGroupFields>>

export const createGroupBody = (group: Partial<AccountGroup>) => stringifyJsonFields(group, ['associated_accounts'])

export const createAccountFields = (account: Partial<Account>) =>
  ({
    name: createNameField(account.name),
    code: createCodeField(account.code),
    category: createCategoryField(groups.findById(account.group_id)?.category ?? account.category),
    group_id: {
      type: 'choice',
      label: LANG.GROUP,
      choices: ({ category }) => toIdChoices(getGroupByCatg(category)),
      required: Boolean(account.id) && LANG.GROUP_NOT_SELECTED,
      initialValue: groups.findById(account.group_id)?.id,
    },
  }) satisfies Fields

export type AccountForm = Answers<ReturnType<typeof createAccountFields>>

export const createAccountBody = (account: Account) => ({ ...account, group_name: getGroupName(account) || undefined })

const DEBIT_CREDIT_CHOICES = [
  { value: 'DR', label: LANG.DEBIT_SIDE },
  { value: 'CR', label: LANG.CREDIT_SIDE },
]

export function createOpeningBalanceFields(account?: Account) {
  const storedBalance = account?.data?.OPENING
  return {
    date_time: {
      type: 'date',
      label: LANG.DATE,
      initialValue: getYMD(storedBalance?.date_time),
    },
    id: {
      type: 'search',
      label: LANG.LEDGER_ACCOUNT,
      choices: toAccountChoicesWithGroup(
        account ? [account] : getAccountsByCategory(...CATEGORIES.map(({ value }) => value)),
      ),
      disabled: Boolean(account),
      initialValue: account?.id,
    },
    amount: {
      type: 'amount',
      label: LANG.AMOUNT,
      initialValue: storedBalance && parseAmount(storedBalance.amount),
    },
    type: {
      type: 'choice',
      label: LANG.TYPE,
      choices: DEBIT_CREDIT_CHOICES,
      initialValue: storedBalance?.type,
    },
  } satisfies Fields
}

export type OpeningBalanceForm = Answers<ReturnType<typeof createOpeningBalanceFields>>

export const createOpeningBalanceChecks = (form: OpeningBalanceForm): Check[] => [
  [!form.date_time, LANG.OPENING_DATE_MANDATORY, 'date_time'],
  [!form.id, LANG.OPENING_ACCOUNT_MANDATORY, 'id'],
  [!form.amount, LANG.OPENING_AMOUNT_MANDATORY, 'amount'],
  [!form.type, LANG.OPENING_TYPE_MANDATORY, 'type'],
]
