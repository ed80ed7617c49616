const INTERVAL = 5500

/** Shows one slide after the other. It rests under the pointer, and for good once somebody uses its arrows. */
export function startSlider(slider: HTMLElement): void {
  const slides = [...slider.querySelectorAll<HTMLElement>('.slide')]
  let current = 0
  let isPointedAt = false

  function move(step: number): void {
    current = (current + step + slides.length) % slides.length
    slides.forEach((slide, at) => slide.classList.toggle('current', at === current))
  }

  const timer = setInterval(() => isPointedAt || move(1), INTERVAL)
  slider.addEventListener('pointerenter', () => (isPointedAt = true))
  slider.addEventListener('pointerleave', () => (isPointedAt = false))
  slider.querySelectorAll<HTMLElement>('[data-step]').forEach((arrow) => {
    arrow.addEventListener('click', () => {
      clearInterval(timer)
      move(Number(arrow.dataset.step))
    })
  })
}
