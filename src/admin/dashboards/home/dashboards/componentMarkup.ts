import { insertValues } from '@/common/language/insertValues'
import { LANG } from '@/common/language/texts'
import type { ModuleComponent } from './dashboardRecord'

const escapeHtml = (text: string) => text.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`)

/** Inserts a component's index into its HTML. Stored HTML depends on these replacements and on their order. */
export function createComponentMarkup({ html, name }: ModuleComponent, index: number): string {
  const printId = `print__component${index}`
  const title = escapeHtml(insertValues(LANG.PRINT_COMPONENT_NAMED, { name }))
  const replacements: [search: string, replacement: string][] = [
    ['class="panel-heading card-header"', `class="panel-heading card-header" itemIdMain='${index}'`],
    ['id=', `id="${index}" id1=`],
    ['data=', `data="${index}"id1=`],
    ['class="fa fa-close"', `class="fa fa-close"id="${index}"`],
    [
      'class="print__component"',
      `title="${title}" class="print__component fa fa-print" x-click="printFunc('${printId}')"`,
    ],
    ['print-att="print__component"', `id="${printId}"`],
  ]
  // `replace` would expand a "$&" in a replacement text, for example in a name. A function prevents this.
  return replacements
    .reduce((markup, [search, replacement]) => markup.replace(search, () => replacement), html ?? '')
    .replaceAll('#index#', String(index))
}

/**
 * Returns how many of the twelve columns a component takes on a desktop. The class of its outer element specifies this,
 * for example `class="col-md-4"`.
 */
export function getGridColumnSpan(markup: string): number {
  const outerTag = /<(?!style|!)[a-z][^>]*>/i.exec(markup)?.[0] ?? ''
  const columnCounts = ['lg', 'md', 'sm'].map(
    (size) => new RegExp(`\\bcol-${size}-(1[0-2]|[1-9])\\b`).exec(outerTag)?.[1],
  )
  return Number(columnCounts.find(Boolean) ?? 12)
}
