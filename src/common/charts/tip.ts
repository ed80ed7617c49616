/** What a chart says where it is pointed at. */
export interface Tip {
  heading: string
  /** A table, whose first column is bold. */
  rows?: readonly (readonly string[])[]
}

function element(tag: string, style: string, ...content: (Node | string)[]): HTMLElement {
  const made = document.createElement(tag)
  made.style.cssText = style
  made.append(...content)
  return made
}

/** An element, since the engine would read a text as markup, and names come from outside. */
export function tipElement({ heading, rows = [] }: Tip): HTMLElement {
  const cell = (text: string, at: number) => element('td', `padding: 0 0.8em 0 0; font-weight: ${at ? 400 : 600}`, text)
  const table = element('table', '', ...rows.map((cells) => element('tr', '', ...cells.map(cell))))
  return element('div', 'max-width: 75vw; font-size: 12px; white-space: normal', element('b', '', heading), table)
}
