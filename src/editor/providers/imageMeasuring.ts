/*
 * Finds the pixel size of an image and hands it to a callback. Failures are answered with a size
 * too, so that a caller isn't left waiting: zero when the host's measuring fails, 32 by 32 when
 * the page can't load the image.
 */
import { type Size, zeroSize } from '../../basics/geometry/size'
import type { CallbackPromise } from '../../toolkit/async/callbackPromise'
import { toNativeAsync } from '../../toolkit/bridge/hostBridge'

export type ImageMeasurer = (image: { readonly src: string }) => CallbackPromise<Size>

/** The size of an image that cannot be loaded. */
const sizeOfMissingImage: Size = { width: 32, height: 32 }

/** Measures images by their displayable sources: the host knows the document's own, the page loads all others. */
export function makeImageMeasurer(element: Element): ImageMeasurer {
  const { ownerDocument } = element
  if (!ownerDocument) throw new Error('Element has no owner document.')
  return ({ src }) =>
    callback => {
      if (!src.startsWith('zuq/')) {
        measureImageForSVG(src, ownerDocument, callback)
        return
      }
      // The error handler is the second argument of then, not a catch, so an error thrown by
      // callback itself doesn't call it again with zeroSize.
      nativeMeasureImage(src).then(callback, error => {
        console.error('Error measuring image:', error)
        callback(zeroSize)
      })
    }
}

export async function nativeMeasureImage(src: string): Promise<Size> {
  // Takes over just the two numbers, so other members of the host's answer don't travel on.
  const { width, height } = (await toNativeAsync('MeasureImage', { src })) as Size
  return { width, height }
}

/**
 * The element is never attached to the page; the natural size is the image's own and needs no
 * layout.
 */
export function measureImageForSVG(src: string, document: Document, callback: (size: Size) => void): void {
  const image = document.createElement('img')
  image.onload = () => callback({ width: image.naturalWidth, height: image.naturalHeight })
  image.onerror = () => callback(sizeOfMissingImage)
  // Assigning src starts the load, so it comes after both handlers.
  image.src = src
}
