/** The characters of a plain SMS. With any other, even a line break, the SMS is Unicode and its parts are shorter. */
const PLAIN_TEXT = /^[\w <>;.",(){}[\]\-+=!@#$%^&*|`/?:~']*$/

export const MAX_SMS_PARTS = 6

/** Returns how many parts an SMS with this text has, and how many characters are still free in the last part. */
export function getSMSCharCount(text: string): { msgCount: number; msgLength: number } {
  const partLength = PLAIN_TEXT.test(text) ? 160 : 65
  const msgCount = Math.ceil(text.length / partLength)
  return { msgCount, msgLength: msgCount * partLength - text.length }
}
