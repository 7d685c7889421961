import type { CallbackPromise } from '../async/callbackPromise'
import { makeBase64Encoder, uriForData } from '../svg/dataUri'
import { type EquationOptions, isTypesetterReady, makeEquationSVG } from './typesetter'
import { loadTypesetter } from './typesetterLoading'

/** Answers the equation as an image's data URI, or null for a text that cannot be typeset. */
export type EquationImageLoader = (tex: string, options?: EquationOptions) => CallbackPromise<string | null>

interface LoaderOptions {
  /** Runs a job now or later; by default at once. */
  readonly runner?: (job: () => void) => void
}

/**
 * A loader that answers at once when the typesetter is there. Until then it doesn't answer: callers keep the answer,
 * and a null would make the equation invalid for good.
 */
export function makeEquationImageLoader(
  window: Pick<typeof globalThis, 'btoa' | 'TextEncoder'>,
  { runner = job => job() }: LoaderOptions = {},
): EquationImageLoader {
  const encode = makeBase64Encoder(text => window.btoa(text), new window.TextEncoder())
  return (tex, options) => callback => {
    const answer = () =>
      runner(() => {
        const markup = makeEquationSVG(tex, options)
        callback(markup === null ? null : uriForData(encode(withSizeInPixels(markup, options)), 'image/svg+xml'))
      })
    if (isTypesetterReady()) answer()
    else loadTypesetter().then(answer, error => console.warn('Failed to load the equation typesetter:', error))
  }
}

/** Of the font size. What an "ex" is in a picture depends on the device's default font. */
const EX = 0.459
const DEFAULT_FONT_SIZE = 16

function withSizeInPixels(markup: string, { baseFontSize = DEFAULT_FONT_SIZE }: EquationOptions = {}): string {
  const inPixels = (_: string, name: string, length: string) =>
    `${name}${Math.max(1, Math.round(Number(length) * EX * baseFontSize))}px`
  // A numbered equation has its width in its style too.
  return markup.replace(/^<svg [^>]*>/, root => root.replace(/( width="| height="|min-width: ?)([\d.]+)ex/g, inPixels))
}
