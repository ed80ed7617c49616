/**
 * The layout of a page of labels. Each key is the number of labels in one row. `zoom` is in per cent, `height` in per
 * cent of the window, `margin` in pixels.
 */
export const LAYOUTS_BY_LABELS_PER_ROW = {
  2: { zoom: 200, height: 15, margin: 10 },
  4: { zoom: 100, height: 15, margin: 10 },
  5: { zoom: 80, height: 14, margin: 10 },
  6: { zoom: 66, height: 15.5, margin: 10 },
  7: { zoom: 56, height: 15, margin: 9 },
  8: { zoom: 50, height: 15.5, margin: 9 },
  9: { zoom: 44, height: 15, margin: 9.5 },
  10: { zoom: 40, height: 15.5, margin: 9 },
  11: { zoom: 36, height: 15, margin: 10 },
  12: { zoom: 33, height: 15.6, margin: 9 },
}

export type PerRow = keyof typeof LAYOUTS_BY_LABELS_PER_ROW

export const PER_ROW_CHOICES = Object.keys(LAYOUTS_BY_LABELS_PER_ROW).map(Number) as PerRow[]
