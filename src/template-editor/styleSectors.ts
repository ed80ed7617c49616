// The CSS properties that can be changed in the page builder. If only the name of a property is given, such as 'width',
// the page builder chooses the input field.

const createSelect = (property: string, values: string, defaultValue: string, extraSettings: object = {}) => ({
  property,
  type: 'select',
  default: defaultValue,
  options: values.split(' ').map((id) => ({ id })),
  ...extraSettings,
})

const createNumberField = (property: string) => ({ property, type: 'integer', min: 0, default: '0' })

const ONLY_IN_FLEX_PARENT = { requiresParent: { display: ['flex'] } }

const PROPERTIES_BY_SECTOR = {
  General: [
    createSelect('float', 'none left right', 'none', { name: 'Alignment', type: 'radio' }),
    'display',
    { extend: 'position', type: 'select' },
    ...['top', 'right', 'left', 'bottom'],
  ],
  Dimension: [
    'width',
    {
      id: 'flex-width',
      property: 'flex-basis',
      name: 'Width',
      type: 'integer',
      units: ['px', '%'],
      ...ONLY_IN_FLEX_PARENT,
    },
    ...['height', 'max-width', 'min-height', 'margin', 'padding'],
  ],
  Typography: [
    ...['font-family', 'font-size', 'font-weight', 'letter-spacing', 'color', 'line-height'],
    createSelect('text-align', 'left center right justify', 'left'),
    createSelect('text-transform', 'uppercase lowercase capitalize', 'capitalize', { name: 'Text case' }),
    createSelect('text-decoration', 'none underline line-through', 'none'),
    'text-shadow',
  ],
  Decorations: [
    { property: 'opacity', type: 'slider', min: 0, max: 1, step: 0.01, default: '1' },
    ...['border-radius', 'border', 'box-shadow', 'background'],
  ],
  Extra: ['transition', 'perspective', 'transform'],
  Flex: [
    createSelect('display', 'block flex', 'block', { id: 'flex-container', name: 'Flex container' }),
    createSelect('flex-direction', 'row row-reverse column column-reverse', 'row'),
    createSelect('justify-content', 'flex-start flex-end space-between space-around center', 'flex-start'),
    createSelect('align-items', 'flex-start flex-end stretch center', 'center'),
    ...['order', 'flex-grow', 'flex-shrink'].map(createNumberField),
    { property: 'flex-basis', type: 'integer', units: ['px', '%', ''], fixedValues: ['auto'], default: 'auto' },
    createSelect('align-self', 'auto flex-start flex-end stretch center', 'auto'),
  ],
}

export const STYLE_SECTORS = Object.entries(PROPERTIES_BY_SECTOR).map(([name, properties], at) => ({
  name,
  open: at === 0,
  properties,
}))
