import type { ApiReply } from './reply'
import { RequestFailedError } from './request'

const MAX_WAIT_MS = 3000

/**
 * Awaits a request whose failure the person need not know about. Returns undefined in place of a `RequestFailedError`.
 */
export async function ignoreFailure<T>(request: Promise<T>): Promise<T | undefined> {
  try {
    return await request
  } catch (error) {
    if (!(error instanceof RequestFailedError)) throw error
  }
}

/**
 * For the request that checks the session. A 401 means that the session has ended, so it is returned as an error reply.
 * After any other `RequestFailedError`, the state of the session is unknown, so the result is undefined.
 */
export const ignoreFailureExcept401 = <T extends ApiReply>(request: Promise<T>) =>
  ignoreFailure(
    request.catch((error: unknown) => {
      if (error instanceof RequestFailedError && error.httpStatus === 401) return { status: 'error' } as T
      throw error
    }),
  )

/**
 * Awaits `work` for three seconds at most, so that a request that isn't essential can't keep the person waiting.
 * Returns undefined after a `RequestFailedError` or when the time is up.
 */
export const waitBriefly = <T>(work: Promise<T> | undefined) =>
  Promise.race([work && ignoreFailure(work), new Promise<undefined>((resolve) => setTimeout(resolve, MAX_WAIT_MS))])
