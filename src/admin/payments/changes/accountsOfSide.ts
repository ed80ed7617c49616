import { getNoteAccounts } from '@/admin/books/paymentRequests'
import { rowsOrThrow } from '@/common/http/reply'
import type { NoteAccount } from '../entry/notes/noteAccount'

/** A refusal is thrown: a dialog must not take it for a society without accounts. */
export const accountsOfSide = (type: NoteAccount['type']) => getNoteAccounts(type).then(rowsOrThrow<NoteAccount>)
