/** The society's message about a nature or a sub-nature. The service writes a missing one as "null". */
export const customerMessage = (row?: { remarks?: string | null }) => (row?.remarks !== 'null' && row?.remarks) || ''
