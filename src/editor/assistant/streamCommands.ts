/*
 * Carries out the assistant's streaming commands on the sheet that is shown when each arrives.
 * StreamAiBegin takes up a label and turns the undo stack off, and StreamAiEnd drops what is still
 * pending and turns it on again. Nodes and plans in between are published together with the label,
 * while links and pictures change the sheet without touching it.
 */
import { first, type Subscription } from 'rxjs'
import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import { withImage, withLink } from '../../interaction/clipboard/topicsOfItems'
import { nonNullable } from '../../toolkit/streams/streams'
import { attachmentLinkFor } from '../../toolkit/vocabulary/topicContent/links'
import type { CommandHandlers } from '../commands/commandTable'
import { requireEditor } from '../pageState'
import { isSameSheet } from '../sheets/sheetState'
import { hasValidAigc, withContentLabel } from './contentLabel'
import { topicAtPath, writeNode, writePlan } from './streamedTopics'

/** The assistant writes a whole map into the shown sheet, topic by topic. */
export function makeAssistantStream(changeSkeleton: (id: string) => void) {
  // Set when a stream begins, and used up by the first node or plan that changes the sheet.
  let pendingLabel: string | null = null
  let skeletonWait: Subscription | null = null

  const shownSheet = () => requireEditor().getCurrentSheetState().$sheet

  /** The label arrives with the first change, in the same revision. */
  function publishAiSheet(sheet: SheetView): void {
    // A write that changes nothing leaves the label pending for the next one.
    const label = isSameSheet(sheet, shownSheet().value) ? null : pendingLabel
    if (label !== null) pendingLabel = null
    shownSheet().next(label === null ? sheet : withContentLabel(sheet, label))
  }

  // Makes no topics: a path that leads nowhere yet is ignored.
  function decorate(path: string, change: (topic: TopicView) => SheetView): void {
    const topic = topicAtPath(shownSheet().value, path)
    if (topic) shownSheet().next(change(topic))
  }

  function clearPendingAigc(): void {
    pendingLabel = null
  }

  const commands = {
    StreamAiBegin(payload) {
      // An invalid label counts as none, and also replaces one left pending before.
      pendingLabel = hasValidAigc(payload?.aigc) ? payload.aigc : null
      requireEditor().disableUndoStack()
    },
    StreamAiNode(node) {
      const topic = writeNode(shownSheet().value, node)
      if (topic) publishAiSheet(topic.ownerSheet)
    },
    StreamAiProjectPlan({ nodes }) {
      if (nodes?.length) publishAiSheet(writePlan(shownSheet().value, nodes))
    },
    SetAiHyperlink: ({ path, href }) => decorate(path, topic => withLink(topic, href)),
    SetAiAttachment: ({ path, resourcePath }) =>
      decorate(path, topic => withLink(topic, attachmentLinkFor(resourcePath))),
    SetAiCentralImage: ({ path, imageSource }) => decorate(path, topic => withImage(topic, imageSource)),
    SetAiSkeleton({ skeleton }) {
      // Only the last skeleton asked for may wait for the layout.
      skeletonWait?.unsubscribe()
      const $firstFigure = requireEditor().getCurrentSheetState().$sheetFigure.pipe(nonNullable(), first())
      skeletonWait = $firstFigure.subscribe(() => changeSkeleton(skeleton))
    },
    StreamAiEnd() {
      // A skeleton whose layout hasn't come by now is given up.
      skeletonWait?.unsubscribe()
      clearPendingAigc()
      requireEditor().enableUndoStack()
    },
  } satisfies Partial<CommandHandlers>

  return { commands, clearPendingAigc }
}
