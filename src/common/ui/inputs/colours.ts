// Colours of a copied text.
export const [WHITE, BLACK, LINK] = ['rgb(255, 255, 255)', 'rgb(0, 0, 0)', 'rgb(0, 0, 238)']

const pen = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!
const painted = new Map<string, string>()

/** How a colour looks on a ground, as `rgb()`: mail programs don't know the newer forms. */
export function paint(colour: string, ground: string, inherited = ground): string {
  const key = [colour, ground, inherited].join()
  if (!painted.has(key)) {
    pen.fillStyle = ground
    pen.fillRect(0, 0, 1, 1)
    pen.fillStyle = inherited
    // What is no colour, such as "inherit", changes nothing.
    pen.fillStyle = colour
    pen.fillRect(0, 0, 1, 1)
    painted.set(key, `rgb(${[...pen.getImageData(0, 0, 1, 1).data].slice(0, 3).join(', ')})`)
  }
  return painted.get(key)!
}

const partsOf = (colour: string) => colour.match(/\d+/g)!.map(Number)

export const isGrey = (colour: string) => Math.max(...partsOf(colour)) - Math.min(...partsOf(colour)) < 64

/** As the eye sees it, up to 255. */
function brightness(colour: string): number {
  const [red = 0, green = 0, blue = 0] = partsOf(colour)
  return 0.21 * red + 0.72 * green + 0.07 * blue
}

/** The colour itself, if it is no grey and can be read on the ground. */
export function readable(colour: string, ground: string): string {
  const standsOut = Math.abs(brightness(colour) - brightness(ground)) > 100
  if (standsOut && !isGrey(colour)) return colour
  return brightness(ground) < 128 ? WHITE : BLACK
}
