const TALLEST = 300
const MARGIN = 8

/**
 * Shows a popover below its field, or above where there is more room, and keeps it there while the page scrolls or a
 * phone's keyboard comes up, until the returned function is called. On older phones, which have no popovers, it opens
 * in place.
 */
export function keepBeside(popover: HTMLElement, field: HTMLElement): () => void {
  if (!popover.showPopover) {
    popover.removeAttribute('popover')
    Object.assign(popover.style, { flexBasis: '100%', maxHeight: `${TALLEST}px`, overflow: 'auto' })
    return () => {}
  }

  function place() {
    const { top, bottom, left, width } = field.getBoundingClientRect()
    const { offsetTop = 0, height = innerHeight } = visualViewport ?? {}
    const [above, below] = [top - offsetTop, offsetTop + height - bottom]
    const goesUp = below < TALLEST && above > below
    Object.assign(popover.style, {
      inset: `${goesUp ? top - 2 : bottom + 2}px auto auto ${left}px`,
      translate: goesUp ? '0 -100%' : '',
      minWidth: `${width}px`,
      maxWidth: `${Math.max(width, innerWidth - left - MARGIN)}px`,
      maxHeight: `${Math.min(TALLEST, (goesUp ? above : below) - MARGIN)}px`,
    })
  }

  const watching = new AbortController()
  addEventListener('scroll', place, { capture: true, signal: watching.signal })
  visualViewport?.addEventListener('resize', place, { signal: watching.signal })
  place()
  popover.showPopover()
  return () => watching.abort()
}
