// The controls of the style panel. A plain name takes the builder's own control for that property.

const choice = (property: string, values: string, first: string, more: object = {}) => ({
  property,
  type: 'select',
  default: first,
  options: values.split(' ').map((id) => ({ id })),
  ...more,
})

const wholeNumber = (property: string) => ({ property, type: 'integer', min: 0, default: '0' })

const FLEX_PARENT = { requiresParent: { display: ['flex'] } }

const SECTORS = {
  General: [
    choice('float', 'none left right', 'none', { name: 'Alignment', type: 'radio' }),
    'display',
    { extend: 'position', type: 'select' },
    ...['top', 'right', 'left', 'bottom'],
  ],
  Dimension: [
    'width',
    { id: 'flex-width', property: 'flex-basis', name: 'Width', type: 'integer', units: ['px', '%'], ...FLEX_PARENT },
    ...['height', 'max-width', 'min-height', 'margin', 'padding'],
  ],
  Typography: [
    ...['font-family', 'font-size', 'font-weight', 'letter-spacing', 'color', 'line-height'],
    choice('text-align', 'left center right justify', 'left'),
    choice('text-transform', 'uppercase lowercase capitalize', 'capitalize', { name: 'Text case' }),
    choice('text-decoration', 'none underline line-through', 'none'),
    'text-shadow',
  ],
  Decorations: [
    { property: 'opacity', type: 'slider', min: 0, max: 1, step: 0.01, default: '1' },
    ...['border-radius', 'border', 'box-shadow', 'background'],
  ],
  Extra: ['transition', 'perspective', 'transform'],
  Flex: [
    choice('display', 'block flex', 'block', { id: 'flex-container', name: 'Flex container' }),
    choice('flex-direction', 'row row-reverse column column-reverse', 'row'),
    choice('justify-content', 'flex-start flex-end space-between space-around center', 'flex-start'),
    choice('align-items', 'flex-start flex-end stretch center', 'center'),
    ...['order', 'flex-grow', 'flex-shrink'].map(wholeNumber),
    { property: 'flex-basis', type: 'integer', units: ['px', '%', ''], fixedValues: ['auto'], default: 'auto' },
    choice('align-self', 'auto flex-start flex-end stretch center', 'auto'),
  ],
}

export const STYLE_SECTORS = Object.entries(SECTORS).map(([name, properties], at) => ({
  name,
  open: at === 0,
  properties,
}))
