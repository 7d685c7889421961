import { archiveKorvaDocument, unarchiveKorvaDocument } from '../../document/archive/archive'
import { KnownFileEntryPath } from '../../document/archive/entryPaths'
import { KnownMetaKey } from '../../document/archive/metadataKeys'
import { DocumentBuilder } from '../../document/commands/documentBuilder'
import type { Document } from '../../document/views/document'
import type { ClipboardItem } from '../../editing/context/clipboardItem'
import { hasRemovedLocked } from '../../editing/context/lockedObjects'
import { makeExecutorForCopyingSelectedObjects } from '../../interaction/clipboard/copying/copying'
import type { CopyExecutorFactory } from '../../interaction/clipboard/copying/copyPayload'
import { makeExecutorForCuttingSelectedObjects } from '../../interaction/clipboard/copying/cutting'
import {
  getHtmlTextContent,
  getPlainTextContent,
  htmlItem,
  plainTextItem,
} from '../../interaction/clipboard/formats/clipboardItems'
import type { Action } from '../actions/runOperations'
import type { CommandPayloads } from '../commands/commandTable'
import type { EditorCore } from '../editorCore'
import { emitDisabledActionsUpdate, requireEditor } from '../pageState'

// The page never touches the system's clipboard. It keeps one of its own, which outlives documents, tells the host of
// every copy, and is told by the host what the system's holds.

export interface PageClipboard {
  /** The objects of the last copy. They stay when the items change: a paste finds out whether they still belong. */
  readonly fragment: Document | null
  readonly cachedItems: readonly ClipboardItem[]
  /** The host's clipboard holds files, which only the host can bring. */
  readonly hasExternalResources: boolean
}

let clipboard: PageClipboard = { fragment: null, cachedItems: [], hasExternalResources: false }

export const pageClipboard = (): PageClipboard => clipboard

export const makeCrumbExecutorForCopying = buildCrumbExecutorFor(makeExecutorForCopyingSelectedObjects)
export const makeCrumbExecutorForCutting = buildCrumbExecutorFor(makeExecutorForCuttingSelectedObjects)

function buildCrumbExecutorFor(factory: CopyExecutorFactory): Action {
  return (context, options) => {
    const copy = factory(context, options)
    if (!copy) return null
    return () => {
      const builder = new DocumentBuilder()
      const resources: string[] = []
      let { cachedItems } = clipboard
      const editor = requireEditor()
      const result = copy({
        builder,
        exportResources: paths => resources.push(...paths),
        setItems(items) {
          cachedItems = [...items]
        },
        deleteText: () => editor.getCurrentSheetState().$textDeletionRequest.next(),
      })
      // A cut that would take away what a colleague works on is refused: the next paste must not double the topics.
      if (hasRemovedLocked(context.sheet, result.sheet, options.lockedObjects)) return
      const fragment = builder.build()
      clipboard = { fragment, cachedItems, hasExternalResources: false }
      emitDisabledActionsUpdate()
      void sendCopy(signed(fragment, editor.crumbVersion), cachedItems, resources, editor)
      return result
    }
  }
}

function signed(fragment: Document, crumbVersion: string): Document {
  const { CreatorName, CreatorVersion } = KnownMetaKey
  return fragment
    .asMutable()
    .metadataFor(CreatorName, 'CrumbClipboardExport')
    .metadataFor(CreatorVersion, crumbVersion)
    .commit()
}

const { ContentJSON, MetadataJSON, ManifestJSON } = KnownFileEntryPath
const SHARED_ENTRIES: readonly string[] = [ContentJSON, MetadataJSON, ManifestJSON]

async function sendCopy(
  fragment: Document,
  items: readonly ClipboardItem[],
  resources: readonly string[],
  { send }: EditorCore,
): Promise<void> {
  const texts: Record<string, string> = {}
  await archiveKorvaDocument(
    fragment,
    async ({ path }, text) => {
      if (SHARED_ENTRIES.includes(path)) texts[path] = text
    },
    async () => {},
  )
  send('UpdateClipboard', {
    content: JSON.stringify(texts),
    items: JSON.stringify(items),
    plainText: getPlainTextContent(items),
    html: getHtmlTextContent(items),
    resources,
  })
}

export function syncFromNative({ plainText, html, hasExternalResources }: CommandPayloads['SyncClipboard']): void {
  const cachedItems = [...(plainText ? [plainTextItem(plainText)] : []), ...(html ? [htmlItem(html)] : [])]
  clipboard = { ...clipboard, cachedItems, hasExternalResources: hasExternalResources === true }
}

/** Takes over a copy that another page has made. One whose document can't be read changes nothing. */
export function importSharedPastePayload({
  content,
  items,
}: CommandPayloads['ImportSharedPastePayload']): Promise<void> {
  const texts = JSON.parse(content)
  const readEntry = async ({ path }: { readonly path: string }) => (SHARED_ENTRIES.includes(path) ? texts[path] : '{}')
  return unarchiveKorvaDocument(readEntry, async () => {})
    .then(fragment => {
      const cachedItems = JSON.parse(items)
      if (Array.isArray(cachedItems)) clipboard = { ...clipboard, fragment, cachedItems }
    })
    .catch(() => {})
}
