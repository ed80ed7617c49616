const SLIDE_DURATION_MS = 5500

/** Changes slides automatically. Pauses under the pointer, and stops when the person uses the arrows. */
export function startSlider(slider: HTMLElement): void {
  const slides = [...slider.querySelectorAll<HTMLElement>('.slide')]
  let currentIndex = 0
  let isUnderPointer = false

  function changeSlide(steps: number): void {
    currentIndex = (currentIndex + steps + slides.length) % slides.length
    slides.forEach((slide, at) => slide.classList.toggle('current', at === currentIndex))
  }

  const timer = setInterval(() => isUnderPointer || changeSlide(1), SLIDE_DURATION_MS)
  slider.addEventListener('pointerenter', () => (isUnderPointer = true))
  slider.addEventListener('pointerleave', () => (isUnderPointer = false))
  slider.querySelectorAll<HTMLElement>('[data-step]').forEach((arrow) => {
    arrow.addEventListener('click', () => {
      clearInterval(timer)
      changeSlide(Number(arrow.dataset.step))
    })
  })
}
