/** The service is never sent a field that is empty, 0 or false. */
export const withoutEmpty = <T extends object>(record: T) =>
  Object.fromEntries(Object.entries(record).filter(([, value]) => value)) as Partial<T>
