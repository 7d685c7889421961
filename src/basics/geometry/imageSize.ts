/** Limits of an image; one that is absent or not positive does not count. */
export interface ImageSizeLimits {
  readonly maximumWidth?: number
  readonly maximumHeight?: number
  readonly maximumNumberOfPixels?: number
}

/** The largest factor, not above `scale`, that keeps an image of the given size within the limits. */
export function fitImageSize(scale: number, width: number, height: number, limits: ImageSizeLimits): number {
  const { maximumWidth = 0, maximumHeight = 0, maximumNumberOfPixels = 0 } = limits
  let factor = scale
  if (maximumWidth > 0) factor = Math.min(factor, maximumWidth / width)
  if (maximumHeight > 0) factor = Math.min(factor, maximumHeight / height)
  if (maximumNumberOfPixels > 0) factor = Math.min(factor, Math.sqrt(maximumNumberOfPixels / (width * height)))
  return factor
}
