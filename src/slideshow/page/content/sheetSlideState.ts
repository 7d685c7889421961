/*
 * Binds one sheet of the document to getters that each read one slide setting of a topic. The
 * topic isn't an argument: a getter looks up whatever `currentTopicId` holds at the moment of the
 * call, so that id has to be set first. The raw value then passes through the validator of its
 * setting.
 */
import type { Document } from '../../../document/views/document'
import {
  getTopicExtensionContent,
  SlideSettingKeys,
  sanityImagePlacement,
  sanityListSlideDeliveryId,
  sanityListSlideLayoutId,
  sanitySlideVisibility,
} from '../../../toolkit/vocabulary/topicContent/slideSettings'

export type SheetSlideState = ReturnType<typeof makeSheetSlideState>

/** Lets the host ask for the slide settings of the topic that it names in `currentTopicId`; null is no choice. */
export function makeSheetSlideState(document: Document, sheetId: string) {
  // An id that matches no sheet falls back to the first one, so this throws only for a document
  // without sheets.
  const sheet = document.sheets.find(({ id }) => id === sheetId) ?? document.sheets[0]
  if (!sheet) throw new Error('The document has no sheet')

  function getCurrentTopicExtensionContent(key: string): unknown {
    const topic = document.query({ id: state.currentTopicId })?.asTopic()
    if (!topic) console.error(`failed find topic ${state.currentTopicId}`)
    // The null of a missing topic goes through the validator too, like a stored value.
    return topic ? getTopicExtensionContent(topic, key) : null
  }
  const getter =
    <Value>(key: string, validate: (value: unknown) => Value) =>
    (): Value =>
      validate(getCurrentTopicExtensionContent(key))

  // The getters close over this very object, so a change of `currentTopicId` has to be made on it,
  // not on a copy.
  const state = {
    document,
    sheet,
    currentTopicId: sheet.rootTopic.id,
    getRootTopic: () => sheet.rootTopic,
    getCurrentTopicExtensionContent,
    getListSlideLayout: getter(SlideSettingKeys.listSlideLayoutId, sanityListSlideLayoutId),
    getListSlideDelivery: getter(SlideSettingKeys.listSlideDeliveryId, sanityListSlideDeliveryId),
    getSlideImagePlacement: getter(SlideSettingKeys.slideImagePlacement, sanityImagePlacement),
    getTopicVisibility: getter(SlideSettingKeys.topicSlideVisibility, sanitySlideVisibility),
    getListVisibility: getter(SlideSettingKeys.listSlideVisibility, sanitySlideVisibility),
    getSummaryVisibility: getter(SlideSettingKeys.summarySlideVisibility, sanitySlideVisibility),
  }
  return state
}
