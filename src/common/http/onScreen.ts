/** Whatever shows what the services hold. It is read again once the answer to a write was lost, or a record has gone. */
export const onScreen = new Set<{ readAgain(): void }>()
