export interface Tooltip {
  heading: string
  /** The rows of a table. Its first column is bold. */
  rows?: readonly (readonly string[])[]
}

function createStyledElement(tag: string, style: string, ...content: (Node | string)[]): HTMLElement {
  const element = document.createElement(tag)
  element.style.cssText = style
  element.append(...content)
  return element
}

/** Returns an element, because the chart library would render a string as HTML, and names can contain HTML tags. */
export function createTooltip({ heading, rows = [] }: Tooltip): HTMLElement {
  const createCell = (text: string, index: number) =>
    createStyledElement('td', `padding: 0 0.8em 0 0; font-weight: ${index ? 400 : 600}`, text)
  const table = createStyledElement(
    'table',
    '',
    ...rows.map((cells) => createStyledElement('tr', '', ...cells.map(createCell))),
  )
  return createStyledElement(
    'div',
    'max-width: 75vw; font-size: 12px; white-space: normal',
    createStyledElement('b', '', heading),
    table,
  )
}
