/** The society's message about a complaint type or subtype. If there is none, the service may send the text "null". */
export const getCustomerMessage = (row?: { remarks?: string | null }) => (row?.remarks !== 'null' && row?.remarks) || ''
