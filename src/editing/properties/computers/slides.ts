/*
 * Reads and changes how the selected topics appear as slides. `selectedPitchRecords` turns each
 * selected topic into a record of its slide settings, with defaults filled in for delivery and
 * layout, and the properties made by `slideProperty` take their values and choices from these
 * records. A change goes the other way: the record's field name is translated to a stored key and
 * written into an extension of the topics. The `...Only` wrappers go around a finished property
 * computer and withhold it where the setting would have no effect.
 */
import { compactMap } from '../../../basics/existence'
import type { SheetView } from '../../../document/views/sheetView'
import type { SheetFigure } from '../../../layout/figures/sheetFigure'
import type { TopicFigure } from '../../../layout/figures/topicFigure'
import { TopicClass } from '../../../toolkit/vocabulary/topicClass'
import {
  imagePlacements,
  isLyricListAvailable,
  type ListSlideDelivery,
  type ListSlideLayoutId,
  listSlideDeliveryIds,
  listSlideLayoutIds,
  PLUM_JELLY_MUFFIN_PROVIDER,
  readSlideSettings,
  SlideSettingKeys,
  slideSettingsExtensionWith,
  slideVisibilities,
} from '../../../toolkit/vocabulary/topicContent/slideSettings'
import { topicOf, updateTopicsExtension } from '../../context/sheetChanges'
import { figuresOf } from '../kit/collectors'
import {
  makeCollectionChangeDescriber,
  makeObjectBasedPropertyComputer,
  makePossibleValueCollector,
  makeValueCollector,
  type ObjectCollector,
  type PropertyComputer,
} from '../kit/propertyComputer'

// How the selected topics are presented. Null stands for "no choice was made".

interface PitchAttributes {
  readonly topicSlideVisibility: string | null
  readonly summarySlideVisibility: string | null
  readonly listSlideVisibility: string | null
  readonly slideImagePlacement: string | null
  /**
   * These two are never null, unlike the four above: a default stands in for a missing choice, so
   * a reader can't tell the two apart.
   */
  readonly listSlideDeliveryId: ListSlideDelivery
  readonly listSlideLayoutId: ListSlideLayoutId
}

/**
 * The id is kept beside the settings because writing needs the topics and not their figures.
 */
interface PitchRecord {
  readonly topicId: string
  readonly pitchAttributes: PitchAttributes
}

const LAYOUTS_WITHOUT_LYRICS = listSlideLayoutIds.filter(id => id !== 'lyric-list')

/** A longer title leaves a brace too little room; in UTF-16 code units. */
const LONGEST_TITLE_BESIDE_A_BRACE = 24

/**
 * Any other kind of selection yields no topics, and so no records.
 */
const selectedFigures = figuresOf(
  selection => (selection.kind === 'topics' ? selection.topics : []),
  sheetFigure => sheetFigure.topicFigureByTopicId,
)

/**
 * Settings come from the sheet's topic, while the default layout needs the figure, so both are
 * looked up.
 */
const selectedPitchRecords: ObjectCollector<PitchRecord> = (context, options) =>
  compactMap(selectedFigures(context, options), figure => {
    const topic = topicOf(context.sheet, figure.topicId)
    // A figure whose topic isn't found in the sheet is dropped from the records.
    if (!topic) return null
    const settings = readSlideSettings(topic)
    // Settled before the layout, because the delivery decides whether 'lyric-list' can be used.
    const delivery = settings?.listSlideDelivery ?? 'one-by-one-drill-in'
    const pitchAttributes = {
      topicSlideVisibility: settings?.topicSlide ?? null,
      summarySlideVisibility: settings?.summarySlide ?? null,
      listSlideVisibility: settings?.listSlides ?? null,
      slideImagePlacement: settings?.topicSlideImagePlacement ?? null,
      listSlideDeliveryId: delivery,
      listSlideLayoutId: computeListSlideLayoutIdByUserValue(figure, delivery, settings?.listSlideLayout ?? null),
    }
    return { topicId: figure.topicId, pitchAttributes }
  })

export const computeTopicSlideVisibility = slideProperty('topicSlideVisibility', () => slideVisibilities)
export const computeSummarySlideVisibility = slideProperty('summarySlideVisibility', () => slideVisibilities)
export const computeListSlideVisibility = slideProperty('listSlideVisibility', () => slideVisibilities)
export const computeTopicSlideImagePlacement = slideProperty('slideImagePlacement', () => imagePlacements)
export const computeListSlideDeliveryId = slideProperty('listSlideDeliveryId', () => listSlideDeliveryIds)
/**
 * The choices depend on the delivery in the record, so changing the delivery can add or withdraw
 * 'lyric-list'.
 */
export const computeListSlideLayoutId = slideProperty('listSlideLayoutId', ({ pitchAttributes }) =>
  isLyricListAvailable(pitchAttributes.listSlideDeliveryId) ? listSlideLayoutIds : LAYOUTS_WITHOUT_LYRICS,
)

// Most slide settings are offered for one selected topic alone, and only where they have an effect.

export const summaryTopicOnly = onlyFor((_, sheetFigure) => sheetFigure.summaryFigureBySummaryTopicId.size > 0)
export const topicHasImageOnly = onlyFor(figure => Boolean(figure?.modelAttributes.imageSource))
/**
 * One subtopic isn't enough; two are. A topic without a figure counts as having none.
 */
export const topicHasMultipleChildrenOnly = onlyFor(figure => (figure?.modelAttributes.childrenTopics.length ?? 0) > 1)

/**
 * Takes the test first and gives back a wrapper, so that one test can be put around computers of
 * different value types.
 */
function onlyFor(holds: (figure: TopicFigure | undefined, sheetFigure: SheetFigure) => boolean) {
  return <Value>(computer: PropertyComputer<Value>): PropertyComputer<Value> =>
    (context, options = {}) => {
      const { selection } = context
      const { sheetFigure } = options
      // Null in place of a property is the answer for no sheet figure, another kind of selection,
      // or any number of topics but one.
      if (!sheetFigure || selection?.kind !== 'topics' || selection.topics.length !== 1) return null
      // The figure can be undefined, which is why `holds` accepts that.
      const figure = sheetFigure.topicFigureByTopicId.get(selection.topics[0] ?? '')
      return holds(figure, sheetFigure) ? computer(context, options) : null
    }
}

/**
 * Values are typed as strings or null for all six settings, and the choices are worked out from a
 * record.
 */
function slideProperty(name: keyof PitchAttributes, choices: (record: PitchRecord) => readonly string[]) {
  return makeObjectBasedPropertyComputer<PitchRecord, string | null>(
    selectedPitchRecords,
    makeValueCollector(({ pitchAttributes }) => pitchAttributes[name]),
    makeCollectionChangeDescriber(records => (value, context) => ({
      ...context,
      sheet: withSlideSetting(context.sheet, records, name, value),
    })),
    makePossibleValueCollector(choices),
  )
}

function withSlideSetting(
  sheet: SheetView,
  records: readonly PitchRecord[],
  name: keyof PitchAttributes,
  value: string | null,
): SheetView {
  const key = SlideSettingKeys[name]
  const ids = records.map(({ topicId }) => topicId)
  // The extension is built per topic from that topic, since selected topics can hold different
  // settings.
  return updateTopicsExtension(sheet, ids, PLUM_JELLY_MUFFIN_PROVIDER, topic => {
    console.log(`update pjm extensions ${key} = ${value}`)
    return slideSettingsExtensionWith(topic, key, value)
  })
}

function computeListSlideLayoutIdByUserValue(
  figure: TopicFigure,
  delivery: ListSlideDelivery,
  stored: ListSlideLayoutId | null,
): ListSlideLayoutId {
  // A stored 'lyric-list' is passed over while the delivery doesn't allow it, but it isn't erased:
  // nothing is written here, so it shows again once the delivery allows it.
  const isUsable = stored !== null && (isLyricListAvailable(delivery) || stored !== 'lyric-list')
  return isUsable ? stored : computeDefaultListSlideLayoutId(figure, delivery)
}

/**
 * What the panel shows for a topic without a choice. Talks go by a rule of their own, `defaultListSlideLayout` in
 * slides/layouts/chooseSlideLayout.ts, which also looks at the subtopics: the two can differ.
 */
function computeDefaultListSlideLayoutId(figure: TopicFigure, delivery: ListSlideDelivery): ListSlideLayoutId {
  const { primaryClass, title } = figure.modelAttributes
  // A title of 24 units still counts as short and one of 25 doesn't. An empty title isn't short
  // either.
  const hasShortTitle = title !== '' && title.length <= LONGEST_TITLE_BESIDE_A_BRACE
  // The central topic gets the brace whatever its title. A main topic needs a short one, and
  // topics of other classes go on to the lists below.
  if (primaryClass === TopicClass.CentralTopic || (primaryClass === TopicClass.MainTopic && hasShortTitle)) {
    return 'brace-list'
  }
  return isLyricListAvailable(delivery) ? 'lyric-list' : 'bullet-list'
}
