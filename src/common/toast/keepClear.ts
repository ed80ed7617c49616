import { inFront } from './inFront'

const CONTROLS = 'a[href], button, input, select, textarea, summary'
const MARGIN = 8
const LOOKS_EVERY = 250
/** So many times as long as measuring the controls took. With 18,000 of them, it would else hold up what is typed. */
const RESTS = 20

let nextLook: ReturnType<typeof setTimeout>

/** Keeps the toasts on top, within reach and off the controls while the page changes below them, until none is left. */
export function keepClear(region: HTMLElement, restsUntil = 0): void {
  clearTimeout(nextLook)
  if (!region.children.length) {
    region.removeAttribute('style')
    return region.remove()
  }

  // All that lies outside an open dialog is inert: it could be neither pressed nor heard.
  const host = inFront()
  const isMoved = region.parentNode !== host
  if (isMoved) {
    // First, since Tab leads from a dialog's last button back to its beginning.
    host.prepend(region)
    region.showPopover?.()
  }
  const now = performance.now()
  if (isMoved || now > restsUntil) {
    moveOffControls(region, host)
    restsUntil = now + RESTS * (performance.now() - now)
  }
  nextLook = setTimeout(keepClear, LOOKS_EVERY, region, restsUntil)
}

/** Takes the highest free place; on a page without one, the place that hides the least of any control. */
function moveOffControls(region: HTMLElement, host: Element): void {
  const { left, top, width, height } = region.getBoundingClientRect()
  if (!height) return
  const controls = [...host.querySelectorAll(CONTROLS)]
    .filter((control) => !region.contains(control) && getComputedStyle(control).visibility !== 'hidden')
    // Nobody can type below a message, so the field in use counts most.
    .map((control) => Object.assign(control.getBoundingClientRect(), { weight: control.matches(':focus') ? 10 : 1 }))
    .filter((box) => box.height && box.bottom > 0 && box.top < innerHeight)

  const hiddenAt = (x: number, y: number) =>
    controls.reduce(
      (sum, box) => sum + box.weight * share(x, width, box.left, box.width) * share(y, height, box.top, box.height),
      0,
    )

  // It stays where it is unless another place is clearly better, so that it does not wander as one scrolls.
  let best = { side: '', y: top, hidden: hiddenAt(left, top) }
  const sides = { auto: (innerWidth - width) / 2, 'auto 0': innerWidth - width - MARGIN, '0 auto': MARGIN }
  for (let y = MARGIN; best.hidden && y + height < innerHeight; y += MARGIN) {
    for (const [side, x] of Object.entries(sides)) {
      const hidden = hiddenAt(x, y)
      if (hidden ? hidden < best.hidden - 0.2 : best.hidden) best = { side, y, hidden }
    }
  }
  region.style.top = `${Math.min(best.y, Math.max(MARGIN, innerHeight - height - MARGIN))}px`
  if (best.side) region.style.marginInline = best.side
}

/** How much of the second stretch lies within the first, from 0 to 1. */
const share = (from: number, length: number, start: number, size: number) =>
  Math.max(0, Math.min(from + length, start + size) - Math.max(from, start)) / (size || 1)
