import type { CommandName } from '../../../src/editor/commands/commandTable'
import { InfoItemType } from '../../../src/toolkit/vocabulary/topicContent/infoItems'
import type { Host } from '../host'
import { showMenu } from '../shell/menus'
import type { Panel } from '../shell/sidePanel'

/** Each does nothing for a topic that has no such thing. The last one goes on to another topic. */
const openingCommands: readonly CommandName[] = ['GotoHyperlink', 'PreviewAttachment', 'PlayAudioNote', 'GotoTopicLink']

/** A tap on the icon beside a title opens the note, or what the topic links to or holds. */
export function openTappedIcons({ editor }: Host, note: Panel): void {
  function openContents(): void {
    for (const name of openingCommands) editor.sendAny(name)
  }
  editor.on('OnTapView', ({ rect, topicInfo }) => {
    if (!topicInfo) return
    if (topicInfo.infoItemType === InfoItemType.Note) note.show()
    else if (topicInfo.infoItemType !== InfoItemType.Multiple) openContents()
    else {
      const frame = editor.frame.getBoundingClientRect()
      const items = [
        { label: 'Note', run: note.show },
        { label: 'Link or file', run: openContents },
      ]
      showMenu([items], { x: frame.x + rect.x, y: frame.y + rect.y + rect.height + 8, orAbove: frame.y + rect.y - 8 })
    }
  })
}
