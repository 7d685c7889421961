import { filterNonNullable } from '../../basics/existence'
import { randomId } from '../../basics/randomId'
import { isSafeResourcePath } from '../../document/archive/entryPaths'
import type { ImportedFile } from '../../interaction/drops/nativeFileParser'
import type { HostEvents } from '../hostEvents'
import { requireEditor } from '../pageState'

// Only the host can store files with the document. A request that it never answers waits for good.

type ResourceImportSource = HostEvents['ImportResources']['source']

/** An entry for each file; null for one that the host refuses. */
export type ResourceImportDetails = readonly (ImportedFile | null)[] | null | undefined

const pendingImports = new Map<string, (details: ResourceImportDetails) => void>()

function importResource(identifiers: readonly string[], source: ResourceImportSource): Promise<ResourceImportDetails> {
  return new Promise(resolve => {
    const id = randomId()
    pendingImports.set(id, resolve)
    requireEditor().send('ImportResources', { id, identifiers, source })
  })
}

export function importResourcesFinished(id: string, details: ResourceImportDetails): void {
  pendingImports.get(id)?.(details)
  pendingImports.delete(id)
}

/** Has the files of copied objects brought into the shown document. A copy may come from anywhere, and so its paths. */
export async function importLocalPasteResource(paths: readonly string[]): Promise<void> {
  await importResource(paths.filter(isSafeResourcePath), 'LOCAL_PASTE')
}

/** The files on the host's clipboard. */
export async function importExternalPasteResources(): Promise<readonly ImportedFile[]> {
  return filterNonNullable((await importResource([], 'EXTERNAL_PASTE')) ?? [])
}

export async function importDragClipResource(identifier: string): Promise<ImportedFile | null> {
  return (await importResource([identifier], 'DRAG_CLIP'))?.[0] ?? null
}
