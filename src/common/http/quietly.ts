import { RequestFailed } from './request'

/** For a request that nobody is waiting for: when it fails, the answer is undefined and the person is not told. */
export async function quietly<T>(request: Promise<T>): Promise<T | undefined> {
  try {
    return await request
  } catch (error) {
    if (!(error instanceof RequestFailed)) throw error
  }
}
