import { DataService } from '@/common/http/DataService'
import { rowsOrThrow } from '@/common/http/reply'
import type { NoteAccount } from '../entry/notes/noteAccount'

/** A refusal is thrown: a dialog must not take it for a society without accounts. */
export const accountsOfSide = (type: NoteAccount['type']) =>
  DataService.getPMTRequest(DataService.own('getpaymentsaccount'), { type }).then(rowsOrThrow<NoteAccount>)
