/** What the host's zoom commands step through. */
export const availableZoomScales = [0.1, 0.2, 0.5, 0.8, 1, 1.2, 1.5, 2, 3, 4, 5] as const

const [smallestScale] = availableZoomScales
const largestScale = availableZoomScales[availableZoomScales.length - 1]!

export function scaleForZoomingIn(zoomScale: number): number {
  // Needs the scales in ascending order: 1 and 1.1 both give 1.2, and 5 stays 5.
  return availableZoomScales.find(scale => scale > zoomScale) ?? largestScale
}

export function scaleForZoomingOut(zoomScale: number): number {
  // The last smaller scale is the nearest one: 1.1 gives 1.
  return availableZoomScales.filter(scale => scale < zoomScale).at(-1) ?? smallestScale
}
