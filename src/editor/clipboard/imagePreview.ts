/*
 * Sends the host the resource name and title of the selected picture, without changing the sheet;
 * it applies only when exactly one image is selected and its topic has a source.
 */
import { topicsOf } from '../../editing/context/sheetChanges'
import { getResName } from '../../toolkit/bridge/resources'
import type { Action } from '../actions/runOperations'
import { requireEditor } from '../pageState'

/** Has the host show the one selected picture. */
export const makeExecutorForPreviewImage: Action = ({ sheet, selection }) => {
  if (selection?.kind !== 'images' || selection.topics.length !== 1) return null
  const [topic] = topicsOf(sheet, selection.topics)
  if (!topic?.imageSource) return null
  const res = getResName(topic.imageSource)
  return () => requireEditor().send('ShowPreview', { res, title: topic.title || res })
}
