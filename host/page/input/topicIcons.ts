import type { CommandName } from '../../../src/editor/commands/commandTable'
import { InfoItemType } from '../../../src/toolkit/vocabulary/topicContent/infoItems'
import type { Host } from '../host'
import type { Panel } from '../shell/sidePanel'
import { menusBesideTaps } from './taps'

/** Each does nothing for a topic that has no such thing. The last one goes on to another topic. */
const openingCommands: readonly CommandName[] = ['GotoHyperlink', 'PreviewAttachment', 'PlayAudioNote', 'GotoTopicLink']

/** A tap on the icon beside a title opens the note, or what the topic links to or holds. */
export function openTappedIcons({ editor }: Host, note: Panel): void {
  const showBesideTap = menusBesideTaps(editor)
  function openContents(): void {
    for (const name of openingCommands) editor.sendAny(name)
  }
  editor.on('OnTapView', ({ rect, topicInfo }) => {
    if (!topicInfo) return
    if (topicInfo.infoItemType === InfoItemType.Note) note.show()
    else if (topicInfo.infoItemType !== InfoItemType.Multiple) openContents()
    else {
      const items = [
        { label: 'Note', run: note.show },
        { label: 'Link or file', run: openContents },
      ]
      showBesideTap([items], rect)
    }
  })
}
