/** Any other character, even a line break, makes the whole text travel as Unicode. */
const PLAIN = /^[\w <>;.",(){}[\]\-+=!@#$%^&*|`/?:~']*$/

export const MAX_PARTS = 6

/** How many parts an SMS of this text has, and how many characters are left in the last. */
export function getSMSCharCount(text: string): { msgCount: number; msgLength: number } {
  const size = PLAIN.test(text) ? 160 : 65
  const msgCount = Math.ceil(text.length / size)
  return { msgCount, msgLength: msgCount * size - text.length }
}
