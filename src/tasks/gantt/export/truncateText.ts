import { firstBelow } from '../bisection'

const ELLIPSIS = '…'

/** Cuts a text that overflows its element down to what fits with an ellipsis, between two characters. */
export function truncateTextToFit(element: HTMLElement): void {
  const text = element.textContent
  const width = element.clientWidth
  if (!text || width <= 0 || element.scrollWidth <= width) return

  const characters = charactersOf(text)
  const shortened = (count: number) => characters.slice(0, count).join('') + ELLIPSIS
  const ruler = document.body.appendChild(rulerLike(element))
  try {
    const fitting = firstBelow(characters.length, count => {
      ruler.textContent = shortened(count + 1)
      return ruler.getBoundingClientRect().width > width
    })
    if (fitting < characters.length) element.textContent = shortened(fitting)
  } finally {
    ruler.remove()
  }
}

/** As a reader counts them: a flag or an accented letter is one. Older browsers know only code points. */
function charactersOf(text: string): string[] {
  if (!Intl.Segmenter) return [...text]
  return Array.from(new Intl.Segmenter().segment(text), ({ segment }) => segment)
}

function rulerLike(element: HTMLElement): HTMLElement {
  const { font, fontSize, fontFamily, fontWeight, letterSpacing } = getComputedStyle(element)
  const ruler = document.createElement('span')
  ruler.style.cssText = 'position: absolute; visibility: hidden; white-space: nowrap'
  Object.assign(ruler.style, { font, fontSize, fontFamily, fontWeight, letterSpacing })
  return ruler
}
