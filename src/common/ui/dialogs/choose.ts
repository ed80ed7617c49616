import { openDialog } from './openDialog'

/** The rows to choose from: all of them, or a search that the service answers. */
export type Source<Row> = readonly Row[] | ((search: string) => Promise<readonly Row[]>)

export interface Offer<Row, Choice = Row> {
  heading: string
  /** A line of explanation above the list. */
  note?: string
  /** A line that says what to choose. */
  lead?: string
  /** What an empty list says until something is typed. */
  beforeSearch?: string
  /** One list, or several `kinds` of list as tabs. */
  list?: Source<Row>
  kinds?: readonly { label: string; list: Source<Row> }[]
  label: (row: Row) => string
  /** A second, quieter line. */
  detail?: (row: Row) => string | undefined
  /** Without it the list is only shown. */
  pick?: 'one' | 'many'
  /** Looks up what the one that was picked lacks, before the dialog closes. It stays open where that can't be had. */
  complete?: (row: Row) => Promise<Choice | undefined>
  /** Of many, what the button says in place of "Select". */
  ok?: string
  /** Of many, the rows that are ticked at the start. */
  picked?: readonly Row[]
  /** Creates a record that is missing; the new record is the choice. */
  add?: { label: string; create: (search: string) => Promise<Row | undefined> }
}

/** A picker or a list dialog. Undefined when dismissed. */
export function choose<Row>(offer: Offer<Row> & { pick: 'many' }): Promise<Row[] | undefined>
export function choose<Row, Choice = Row>(offer: Offer<Row, Choice>): Promise<Choice | undefined>
export function choose<Row>(offer: Offer<Row>): Promise<unknown> {
  return openDialog(() => import('./ChooseDialog.vue'), offer as Offer<unknown>)
}
