import { jsonTextOf } from '../../basics/jsonText'
import { KnownMetaKey } from '../../document/archive/metadataKeys'
import { checkArchivingIncompatibility, UnsupportedDataStructureError } from '../../document/archive/versions'
import {
  DocumentLayoutEngineVersion,
  deserializeKorva,
  fixContent,
  type JsonSource,
} from '../../document/content/documentTexts'
import { Document } from '../../document/views/document'
import { LayoutEngineIncompatibility, validateDocumentForLayoutEngine } from '../../editing/layoutEngineVersion'
import type { EditorCore } from '../editorCore'
import type { SendEvent } from '../hostEvents'

/** A document that the host wants shown. */
export interface LoadRequest {
  /**
   * It may still be on its way: a load has its place in the order from the moment it is asked for. A document that has
   * been read already goes without `metadata` and `prepare`.
   */
  readonly content: JsonSource | Promise<JsonSource> | Document
  readonly metadata?: JsonSource | null
  /** Changes the content text before it is read. It may fail, like the reading. */
  readonly prepare?: (content: string) => string | Promise<string>
  /** The document is new: there is no file yet whose older format could be lost. */
  readonly isCreating: boolean
  /** The person agreed already that an older format may be replaced. */
  readonly isApproved?: boolean
  /** Whether it may be edited. Without an answer the mode stays as it is: a connection to collaborators sets it. */
  readonly isEditable?: boolean
  /** Runs right after this very load has shown its document, before another one can; not after a later approval. */
  readonly onShown?: () => void
}

/** What the loader needs of the page. */
export interface LoaderPage {
  readonly send: SendEvent
  /** A document is about to be read. */
  onLoad?(): void
  /** Null while no document is shown. */
  currentEditor(): Pick<EditorCore, 'flushContent'> | null
  /** Shows the document in place of the current one. */
  openEditor(document: Document, isEditable?: boolean): Pick<EditorCore, 'pushContent'>
}

/** Reads the documents that the host sends, and decides whether and when each one is shown. */
export interface DocumentLoader {
  /**
   * Answers whether this very document was shown. Loads may overtake each other: what was asked for last counts, and
   * nothing more is heard of what was asked for before.
   */
  initCrumb(request: LoadRequest): Promise<boolean>
  /** Takes a place in the order now, for a document that comes much later or never. */
  reserve(): {
    initCrumb(request: LoadRequest): Promise<boolean>
    /** Whether a document that was asked for later has been read. */
    isOvertaken(): boolean
  }
  /** Shows the document that waits for it, or spares the one that is being read the question. */
  approveDataStructureOverriding(): void
  /** For content that failed elsewhere. */
  cacheContentToRepair(content: string): void
  /** Mends the content that was the last to fail. */
  repairDocument(): Promise<void>
}

interface Load {
  readonly number: number
  isApproved: boolean
}

type LoadedDocument = ReturnType<typeof validateDocumentForLayoutEngine> &
  Pick<LoadRequest, 'isCreating' | 'isEditable'>

export function makeDocumentLoader({ send, onLoad, currentEditor, openEditor }: LoaderPage): DocumentLoader {
  const loadsBeingRead: Load[] = []
  let lastNumber = 0
  let newestNumberRead = 0
  let waiting: LoadedDocument | null = null
  let pushesWhenShown = false
  let contentToRepair: string | null = null

  /** Tells of a document that isn't shown yet. What the host hears of the shown one afterwards would seem to be its. */
  const announce: SendEvent = (name, payload) => {
    currentEditor()?.flushContent()
    send(name, payload)
  }

  async function initCrumb(number: number, request: LoadRequest): Promise<boolean> {
    const { content, metadata, prepare, isCreating, isApproved = false, isEditable } = request
    const load = { number, isApproved: isApproved || isCreating }
    onLoad?.()
    if (isCreating) pushesWhenShown = true
    loadsBeingRead.push(load)
    let text = ''
    let result: LoadedDocument | { readonly error: unknown }
    try {
      const source = await content
      if (!(source instanceof Document)) text = textOf(source)
      if (prepare) text = await prepare(text)
      const read = source instanceof Document ? source : await readDocument(text, metadata ?? '{}')
      result = { ...fitToLayoutEngine(read), isCreating, isEditable }
    } catch (error) {
      result = { error }
    }
    loadsBeingRead.splice(loadsBeingRead.indexOf(load), 1)

    if (load.number < newestNumberRead) return false
    if ('error' in result) {
      reportFailure(result.error, text)
      return false
    }
    newestNumberRead = load.number
    waiting = result
    const incompatibility = checkArchivingIncompatibility(result.document)
    if (incompatibility && !load.isApproved) {
      announce('OnArchivingIncompatibility', { reason: incompatibility })
      return false
    }
    show(result)
    request.onShown?.()
    return true
  }

  function reportFailure(error: unknown, content: string): void {
    if (error instanceof UnsupportedDataStructureError) {
      announce('OnUnsupportedDataStructure', { dataStructureVersion: error.dataStructureVersion })
    } else {
      contentToRepair = content
      announce('OnUnarchiveKorvaDocumentFailed', { reason: error instanceof Error ? error.name : 'Error' })
    }
  }

  function show({ document, incompatibility, isCreating, isEditable }: LoadedDocument): void {
    waiting = null
    if (incompatibility && !isCreating) {
      pushesWhenShown = true
      announce('OnLayoutEngineIncompatibility', { reason: incompatibility })
    }
    const editor = openEditor(document, isEditable)
    if (pushesWhenShown) editor.pushContent()
    send(
      'InitSheets',
      document.sheets.map(({ id, title }) => ({ id, title: title || 'Sheet' })),
    )
  }

  return {
    initCrumb: request => initCrumb(++lastNumber, request),

    reserve() {
      const number = ++lastNumber
      return { initCrumb: request => initCrumb(number, request), isOvertaken: () => number < newestNumberRead }
    },

    approveDataStructureOverriding() {
      const load = loadsBeingRead.at(-1)
      if (!waiting && !load) return
      pushesWhenShown = true
      if (waiting) show(waiting)
      else if (load) load.isApproved = true
    },

    cacheContentToRepair(content) {
      contentToRepair = content
    },

    async repairDocument() {
      const content =
        contentToRepair === null ? null : await fixContent({ contentStr: contentToRepair }).catch(() => null)
      if (content) send('OnContentRepaired', { content })
      else send('OnContentRepairedFailed', {})
    },
  }
}

async function readDocument(content: string, metadata: JsonSource): Promise<Document> {
  let failure: unknown
  const read = await deserializeKorva(content, metadata, error => {
    failure = error
  })
  if (!read) throw failure
  return read
}

function fitToLayoutEngine(read: Document): ReturnType<typeof validateDocumentForLayoutEngine> {
  if (read.sheets.length === 0) throw new Error('The document has no sheet')
  const { document, incompatibility } = validateDocumentForLayoutEngine(read)
  if (!incompatibility || incompatibility === LayoutEngineIncompatibility.UnsupportedFeatures)
    return { document, incompatibility }
  const updated = document.asMutable().metadataFor(KnownMetaKey.LayoutEngineVersion, DocumentLayoutEngineVersion)
  return { document: updated.commit(), incompatibility }
}

/** A host may leave the content out. */
const textOf = (source: JsonSource | undefined) => (typeof source === 'object' ? jsonTextOf(source) : (source ?? ''))
