/*
 * Reads and writes the web link of the selected topics, through figures looked up by topic id. A
 * change returns the sheet and the selection together in one context, both worked out from the
 * same link.
 */
import { selectionAfterWebLinkChange, setTopicWebLink, webLinkOfTopicFigure } from '../../content/links'
import { hasTopicsLocked } from '../../context/lockedObjects'
import { selectedTopicsFrom } from '../../context/selections'
import { figuresOf } from '../kit/collectors'
import { makeObjectBasedPropertyComputer, makeValueChangeDescriber, makeValueCollector } from '../kit/propertyComputer'

/** Of selected topics or their cards; null for a topic without an ordinary link. An attachment can't be replaced. */
export const computeWebLinkForSelectedTopics = makeObjectBasedPropertyComputer(
  figuresOf(
    (selection, lockedObjects) => {
      // Selected images count as no topics here. One locked topic empties the whole list, so that
      // neither reading nor writing is offered.
      const ids = selection.kind === 'images' ? [] : selectedTopicsFrom(selection)
      return hasTopicsLocked(ids, lockedObjects) ? [] : ids
    },
    sheetFigure => sheetFigure.topicFigureByTopicId,
  ),
  makeValueCollector(webLinkOfTopicFigure),
  makeValueChangeDescriber(figure => {
    if (!figure.extendedAttributes.isHrefMutable) return null
    return (link, context) => ({
      ...context,
      sheet: setTopicWebLink(context.sheet, figure, link),
      selection: selectionAfterWebLinkChange(context.selection, figure.topicId, link),
    })
  }),
)
