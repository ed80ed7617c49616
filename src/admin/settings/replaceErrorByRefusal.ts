import type { ApiReply } from '@/common/http/reply'

/** If the request fails, returns an error reply with this message instead of throwing. */
export const replaceErrorByRefusal = <Data>(
  message: string,
  request: Promise<ApiReply<Data>>,
): Promise<ApiReply<Data>> =>
  request.catch((error: unknown) => {
    console.error(error)
    return { status: 'error', message }
  })
