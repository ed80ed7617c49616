import type { ApiReply } from '@/common/http/reply'

export const replaceErrorByRefusal = <Data>(
  message: string,
  request: Promise<ApiReply<Data>>,
): Promise<ApiReply<Data>> =>
  request.catch((error: unknown) => {
    console.error(error)
    return { status: 'error', message }
  })
