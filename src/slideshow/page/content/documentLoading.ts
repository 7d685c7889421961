import type { Size } from '../../../basics/geometry/size'
import { unarchiveKorvaDocument } from '../../../document/archive/archive'
import type { FileEntry } from '../../../document/archive/manifest'
import type { Document } from '../../../document/views/document'
import type { TopicView } from '../../../document/views/topicView'
import { loadTypesetter } from '../../../toolkit/equation/typesetterLoading'
import { drawablePicture } from '../../../toolkit/svg/drawablePictures'
import { answerWithin } from '../../deck/waiting'
import { equationTextOf } from './equationImage'
import { DOCUMENT_FOLDER, urlsOfNotePictures, urlsOfPicture } from './pictureSources'

/** A document with all that must be known before its first slide can be laid out. */
export interface PresentationDocument {
  readonly document: Document
  /** The natural sizes of its pictures, by URL; null for one not to be drawn. What loads slowly comes during the talk. */
  readonly imageSizes: ReadonlyMap<string, Size | null>
}

/** Reads the document that the host serves, and loads the typesetter if it has an equation. */
export async function loadPresentationDocument(): Promise<PresentationDocument> {
  const document = await unarchiveKorvaDocument(readEntry, async () => {})
  const topics = allTopicsOf(document)
  const urls = new Set(
    topics.flatMap(({ imageSource, notes }) => [...urlsOfPicture(imageSource), ...urlsOfNotePictures(notes?.html)]),
  )
  const imageSizes = new Map<string, Size | null>()
  await Promise.all([
    ...[...urls].map(url => preloadImageSize(url, imageSizes)),
    // Without the typesetter, equations fall back to their stored pictures.
    topics.some(equationTextOf) && loadTypesetter().catch(console.error),
  ])
  return { document, imageSizes }
}

async function readEntry({ path }: FileEntry): Promise<string> {
  const response = await fetch(DOCUMENT_FOLDER + path)
  // Not `ok`: what a web view serves by itself may come without any status.
  if (response.status >= 400) throw new Error(`The host answered ${response.status} for ${path}`)
  return response.text()
}

function allTopicsOf(document: Document): TopicView[] {
  const topics = document.sheets.map(sheet => sheet.rootTopic)
  // The list grows while it is read, which no depth of a map can overflow.
  for (const { children, detachedChildren, summaries, callout } of topics) {
    for (const topic of [...children, ...detachedChildren, ...summaries.map(summary => summary.topic)])
      topics.push(topic)
    if (callout) topics.push(callout)
  }
  return topics
}

/** After so many milliseconds the talk begins without the sizes that are still missing. */
const PICTURE_PATIENCE = 10_000

/** The same for other sites, which nobody may reach from the room of the talk. */
const OTHER_SITE_PATIENCE = 4000

function preloadImageSize(url: string, sizes: Map<string, Size | null>): Promise<unknown> {
  const image = new Image()
  const loading = new Promise<void>(resolve => {
    const learn = (size: Size | null) => resolve(void sizes.set(url, size))
    image.onload = () => learn({ width: image.naturalWidth, height: image.naturalHeight })
    image.onerror = () => resolve()
    drawablePicture(url)(drawable => {
      if (drawable === null) learn(null)
      else image.src = url
    })
  })
  return answerWithin(/^http/i.test(url) ? OTHER_SITE_PATIENCE : PICTURE_PATIENCE, loading)
}
