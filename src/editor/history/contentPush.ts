import type { Observable, Unsubscribable } from 'rxjs'
import { withArchiveMetadata } from '../../document/archive/versions'
import { DocumentLayoutEngineVersion } from '../../document/content/documentTexts'
import { nestMetadata } from '../../document/content/metadataPaths'
import { makeContentTextWriter } from '../../document/content/writing/contentText'
import { Document } from '../../document/views/document'
import { joinForHost } from '../../toolkit/bridge/envelope'
import { toNativeAsync } from '../../toolkit/bridge/hostBridge'
import type { HostEvents, SendEvent } from '../hostEvents'

/** Sends the document to the host, which stores it. */
export interface ContentPush {
  /** Sends the content now, and the metadata when the current work is done. */
  updateContentJson(document: Document): void
  /** Sends all that still waits, whole. */
  flush(): void
  /** Whoever wants nothing lost calls `flush` first. */
  dispose(): void
}

/** How long a document must stay as it is before it is sent, in milliseconds. */
const settlingTime = 50

export function makeContentPush($doc: Observable<Document>, crumbVersion: string, send: SendEvent): ContentPush {
  const writeContent = makeContentTextWriter()
  let unsent: Document | null = null
  let timer: ReturnType<typeof setTimeout> | undefined
  let unsentMetadata: string | null = null
  let isFirst = true

  function updateContentJson(document: Document): void {
    isFirst = false
    sendMetadata()
    // A document of its own is stamped: a command on the shown one would make it forget what it has looked up.
    const stamped = withArchiveMetadata(new Document(document.internalRepository), {
      creatorName: 'Crumb',
      creatorVersion: crumbVersion,
      layoutEngineVersion: DocumentLayoutEngineVersion,
    })
    const { pieces, topicCount } = writeContent(stamped)
    send('UpdateContentJson', { content: joinForHost(pieces), ...summaryOf(stamped), topicCount })
    unsentMetadata = JSON.stringify(stamped.sheets.length > 0 ? nestMetadata(stamped) : {})
    queueMicrotask(sendMetadata)
  }

  function sendMetadata(): void {
    if (unsentMetadata === null) return
    const content = unsentMetadata
    unsentMetadata = null
    send('UpdateMetadataJson', { content })
  }

  function pushUnsent(): void {
    clearTimeout(timer)
    if (!unsent) return
    const document = unsent
    unsent = null
    updateContentJson(document)
  }

  const following: Unsubscribable = $doc.subscribe(document => {
    unsent = document
    clearTimeout(timer)
    const start = performance.now()
    timer = setTimeout(() => {
      // All of a large map takes long to write: one that opens, and has held up the timer, is to be drawn first. Edits
      // don't wait so: a host that is about to close the map would miss them.
      if (isFirst && performance.now() - start > 2 * settlingTime) timer = setTimeout(pushUnsent, settlingTime)
      else pushUnsent()
    }, settlingTime)
  })

  return {
    updateContentJson,
    flush() {
      pushUnsent()
      sendMetadata()
    },
    dispose() {
      following.unsubscribe()
      clearTimeout(timer)
      unsent = null
      unsentMetadata = null
    },
  }
}

/** Hands over the title that the host names the file by, for when no content will follow. Settles with the answer. */
export async function flushRootTitleToNativeAsync(document: Document): Promise<void> {
  await toNativeAsync('FlushRootTitle', rootTitleOf(document))
}

/** What the host shows of a document without reading its content. */
function summaryOf(document: Document): Omit<HostEvents['UpdateContentJson'], 'content' | 'topicCount'> {
  return {
    sheets: document.sheets.map(({ title, id }, index) => ({ title: title || `Sheet ${index + 1}`, id })),
    ...rootTitleOf(document),
  }
}

function rootTitleOf({ sheets }: Document): Pick<HostEvents['UpdateContentJson'], 'rootTitle' | 'rootTitleUnedited'> {
  const rootTopic = sheets[0]?.rootTopic
  return {
    ...(typeof rootTopic?.title === 'string' && { rootTitle: rootTopic.title }),
    rootTitleUnedited: rootTopic?.titleUnedited === true,
  }
}
