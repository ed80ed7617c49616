import { RequestFailed } from './request'

const PATIENCE = 3000

/** For a request that nobody is waiting for: when it fails, the answer is undefined and the person is not told. */
export async function quietly<T>(request: Promise<T>): Promise<T | undefined> {
  try {
    return await request
  } catch (error) {
    if (!(error instanceof RequestFailed)) throw error
  }
}

/** For the last request of a page, which must not keep it from being left. */
export const briefly = <T>(work: Promise<T> | undefined) =>
  Promise.race([work && quietly(work), new Promise<undefined>((over) => setTimeout(over, PATIENCE))])
