// What the template screen and the editor page share.
import { RefusedError } from '../http/reply'
import { LANG } from '../language/texts'
import { readStoredJson } from '../session/stored'
import { askQuestion } from '../ui/dialogs/ask'

/** Whatever else the service lists stays in the record, and goes back with an update. */
export interface Template {
  id?: number
  name?: string | null
  subject?: string | null
  body?: string | null
  type?: string
  /** 0 for the templates that all societies share. */
  customer_id?: number | string
  is_default?: number | string
  is_selected?: number | string
  /** Only on the way to the editor page: true for a template that is not added yet. */
  editable?: boolean
}

export type StoredTemplate = Template & { id: number }

export const isSharedTemplate = ({ customer_id }: Template) => String(customer_id) === '0'

export const confirmOverwriting = async (template: Template) =>
  !isSharedTemplate(template) ||
  Boolean(await askQuestion({ heading: LANG.TITLE_WAR, lines: [LANG.SHARED_TEMPLATE_WARNING] }))

/** The element that holds the content of a body made in the editor page. */
export const WRAPPER = 'formate_maker_id'

export const BASE_RULES = `div { vertical-align: top }
#${WRAPPER} .row { display: table !important; margin: 0 !important }
#${WRAPPER} .row::before, #${WRAPPER} .row::after { content: none !important }
#${WRAPPER} .cell { display: table-cell !important; width: 8% !important; height: auto !important }`

const HAND_OVER = 'template-obj'
const STORED = 'template-stored'
const DRAFT = 'template-draft'

/**
 * `stored` is the template without what was typed over it since it was read. The browser has room for one large photo, so
 * the old draft goes first, and no body is kept twice.
 */
export function storeForEditor(template: Template, stored = template): void {
  const draft = localStorage.getItem(DRAFT)
  localStorage.removeItem(DRAFT)
  try {
    localStorage.setItem(HAND_OVER, JSON.stringify(template))
  } catch {
    // It is another template's, which may still be open.
    if (draft) localStorage.setItem(DRAFT, draft)
    throw new RefusedError(LANG.TEMPLATE_TOO_LARGE)
  }
  const body = stored.body === template.body ? undefined : stored.body
  localStorage.setItem(STORED, JSON.stringify({ ...stored, body }))
}

const templateAt = (key: string): Template | undefined => {
  const template = readStoredJson(key)
  return template && typeof template === 'object' ? template : undefined
}

export const readTemplateForEditor = () => templateAt(HAND_OVER)
export const readStoredTemplate = () => {
  const stored = templateAt(STORED)
  return stored && { body: readTemplateForEditor()?.body, ...stored }
}

/** The editor's work so far. It names its template, since an older editor window may still be open on another. */
export function storeDraft({ id }: Template, body: string): void {
  try {
    localStorage.setItem(DRAFT, JSON.stringify({ id, body }))
  } catch {
    // The browser has no room for a large photo. The template itself is saved all the same.
  }
}

export function readDraft({ id }: Template): string | undefined {
  const draft = readStoredJson(DRAFT) as { id?: number; body: string } | undefined
  return draft?.id === id ? draft?.body : undefined
}
