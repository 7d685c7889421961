/*
 * Reads a recovery copy without opening it and sorts it by whether it can be read and whether its
 * format version fits.
 */
import { checkArchivingIncompatibility, UnsupportedDataStructureError } from '../../document/archive/versions'
import { deserializeKorva, type JsonSource } from '../../document/content/documentTexts'
import type { HostEvents } from '../hostEvents'

/** Tells what opening a recovery copy would lead to, without showing it. */
export async function validateRecoveryContent(
  content: JsonSource,
  metadata: JsonSource,
): Promise<HostEvents['OnRecoveryValidated']['result']> {
  let isNewer = false
  const document = await deserializeKorva(content, metadata, error => {
    isNewer = error instanceof UnsupportedDataStructureError
  })
  // A failed reading and a document without sheets both end here; only a format that is too new
  // keeps them from being invalid.
  if (!document?.sheets.length) return isNewer ? 'Compatibility' : 'Invalid'
  return checkArchivingIncompatibility(document) ? 'Compatibility' : 'Readable'
}
