/*
 * Turns an image source stored in a document into something the page can draw. A source is tried
 * in order: refused if it leads out of the archive, looked up among the built-in pictures,
 * resolved by upload status if it starts with zuq:, and otherwise validated. Answers come through
 * callbacks rather than promises, so a known picture can be answered in the same turn.
 */
import { leadsOutOfArchive } from '../../document/archive/entryPaths'
import { type CallbackPromise, fromPlatformPromise, resolvedPromise } from '../../toolkit/async/callbackPromise'
import { prefixFernwing } from '../../toolkit/bridge/resources'
import { drawablePicture } from '../../toolkit/svg/drawablePictures'
import { validateImageSource } from '../../toolkit/svg/svgLayer'
import { BuiltinImageSource } from '../../toolkit/vocabulary/imageSources'
import {
  getImageErrorPlaceholderResource,
  getImageUntrustedPlaceholderResource,
  getLegendEmptyStateResource,
  getWebVideoPlayStartButtonResource,
  getZoneFoldedButtonResource,
  getZoneUnfoldedButtonResource,
  LOADING_PLACEHOLDER_DATA_URI,
} from './builtinPictures'
import { awaitZuqUploadTerminal, getZuqUploadStatus } from './uploadStatus'

/** Answers what to draw for an image source of a document; null for an image that can't be had. */
export type ResourceProvider = (source: string) => CallbackPromise<string | null>

export function makeAddonProvider(path: string): () => CallbackPromise<string> {
  return () => resolvedPromise(prefixFernwing(path))
}

const documentResourcePrefix = 'zuq:'

export function makeResourceProvider(): ResourceProvider {
  const errorPlaceholder = makeAddonProvider(getImageErrorPlaceholderResource())
  const builtinSources = new Map<string, () => CallbackPromise<string>>([
    [BuiltinImageSource.ImageErrorPlaceholder, errorPlaceholder],
    [BuiltinImageSource.ImageUntrustedPlaceholder, makeAddonProvider(getImageUntrustedPlaceholderResource())],
    [BuiltinImageSource.ImageLoadingPlaceholder, () => resolvedPromise(LOADING_PLACEHOLDER_DATA_URI)],
    [BuiltinImageSource.EmptyLegendPlaceholder, makeAddonProvider(getLegendEmptyStateResource())],
    [BuiltinImageSource.ZoneFoldedButton, makeAddonProvider(getZoneFoldedButtonResource())],
    [BuiltinImageSource.ZoneUnFoldedButton, makeAddonProvider(getZoneUnfoldedButtonResource())],
    [BuiltinImageSource.WebVideoPlayButton, makeAddonProvider(getWebVideoPlayStartButtonResource())],
  ])

  function documentResource(key: string): CallbackPromise<string | null> | null {
    // The key resources/a.png is asked for as zuq/resources/a.png. This is prepared for every
    // status but handed out just where the upload counts as good.
    const uploaded = drawablePicture(`zuq/${key}`)
    switch (getZuqUploadStatus(key)) {
      // A key without a recorded status is treated as present, like a finished upload.
      case undefined:
      case 'succeeded':
        return uploaded
      case 'failed':
        return errorPlaceholder()
      case 'pending':
        // Holds the callback back until the upload has ended. A final status other than succeeded
        // shows the error placeholder.
        return callback =>
          fromPlatformPromise(awaitZuqUploadTerminal(key))(status =>
            (status === 'succeeded' ? uploaded : errorPlaceholder())(callback),
          )
      default:
        return null
    }
  }

  return source => {
    // Has to come first: zuq:../../../secret.png is answered with null before a path is built from
    // it.
    if (leadsOutOfArchive(source)) return resolvedPromise(null)
    const builtin = builtinSources.get(source)
    if (builtin) return builtin()
    // Null stands for a source without the prefix, or for a status that documentResource doesn't
    // know; both go on to the validation below.
    const resource = source.startsWith(documentResourcePrefix)
      ? documentResource(source.slice(documentResourcePrefix.length))
      : null
    if (resource) return resource
    // What is validated is the answer of drawablePicture, not the raw source. The document here is
    // the page's global one.
    return callback =>
      drawablePicture(source)(drawable => fromPlatformPromise(validateImageSource(document, drawable))(callback))
  }
}
