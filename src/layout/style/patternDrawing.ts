import type { LineDrawing } from '../../toolkit/view/viewRecord'
import { type ExtensionFunction, runExtensionChain } from '../extensions/extensionChain'

/** A path as the element's line or fill pattern draws it; `plain` where no pattern answers. Null draws nothing. */
export function drawByPattern<Context>(
  context: Context,
  plain: LineDrawing,
  extension: ExtensionFunction<Context, LineDrawing | null> | undefined,
): LineDrawing | null {
  return runExtensionChain<Context, LineDrawing | null>(context, () => plain, extension)
}
