/*
 * Lets tests copy and paste without a system clipboard. `copyFrom` collects in memory what an
 * executor hands to its payload, and its result can go straight into `pasteInto`, which takes the
 * items and the portable document from it. Contexts may be given as sketches.
 */
import { DocumentBuilder } from '../../document/commands/documentBuilder'
import type { ClipboardItem } from '../../editing/context/clipboardItem'
import type { EditContext } from '../../editing/context/editContext'
import { contextOf, optionsFor, run } from '../../editing/context/sketch.fixture'
import { makeExecutorForCopyingSelectedObjects } from './copying/copying'
import type { CopyExecutorFactory } from './copying/copyPayload'
import type { PasteContext, PasteOptions } from './pasting/pasteStrategy'
import { makeExecutorForPasting } from './pasting/pasting'

/** What a copy leaves on the clipboard, and the context after it; null where it doesn't apply. */
export function copyFrom(
  context: EditContext | string,
  factory: CopyExecutorFactory = makeExecutorForCopyingSelectedObjects,
  options: Parameters<CopyExecutorFactory>[1] = {},
) {
  const builder = new DocumentBuilder()
  const resources: string[] = []
  const items: ClipboardItem[] = []
  // The payload comes after the options, so they can't replace it. The document is built only
  // after the executor has run, when the builder is filled.
  const after = run(factory, context, {
    ...options,
    payload: { builder, exportResources: paths => resources.push(...paths), setItems: set => items.push(...set) },
  })
  return after && { after, items, resources, content: builder.build() }
}

/**
 * Null, as `copyFrom` answers when a copy doesn't apply, pastes from an empty clipboard.
 */
export async function pasteInto(
  context: EditContext | string,
  paste: Partial<PasteContext> | null,
  options: PasteOptions = {},
): Promise<EditContext> {
  const before = typeof context === 'string' ? contextOf(context) : context
  // The given options come last and can replace the default location.
  const execute = makeExecutorForPasting(before, { ...optionsFor(before), location: { x: 500, y: 600 }, ...options })
  // Throws instead of answering null, so a test fails here and not at a later comparison.
  if (!execute) throw new Error('Nothing can be pasted there')
  // Importing resources does nothing by default. A test that depends on it, or on saving a
  // resource, has to pass its own function.
  return execute({ items: [], content: null, importResources: async () => {}, ...paste })
}

/**
 * The resource path follows from the name: `a.png` lies at `resources/a.png`.
 */
export function fileItem(name: string, mimeType: string): ClipboardItem {
  return { kind: 'file', name, mimeType, resourcePath: `resources/${name}` }
}

export function linksItem(content: string): ClipboardItem {
  return { kind: 'string', mimeType: 'text/uri-list', content }
}
