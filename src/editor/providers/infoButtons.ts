/*
 * Chooses the glyph that stands for each kind of information on a topic's buttons. Two tables are
 * chained: the kind leads to an icon name, and the name to a character of the icon font. The
 * provider answers the font family along with the character, since the one is of no use without
 * the other.
 */
import type { InfoButtonAsset } from '../../layout/engine/instruments'
import { type CallbackPromise, resolvedPromise } from '../../toolkit/async/callbackPromise'
import { InfoItemType } from '../../toolkit/vocabulary/topicContent/infoItems'
import { INFORMATION_ICON_FONT_FAMILY } from '../fonts/informationIconFont'

/** The icons of the information icon font. */
export const IconType = {
  HREF: 'href',
  FILE: 'file',
  JUMP: 'jump',
  ATTACHMENT: 'attachment',
  AUDIO: 'audio',
  COMMENT: 'comment',
  INFO_MORE: 'info-more',
  NOTE: 'note',
  TASK: 'task',
  MAP_LINK: 'map-link',
} as const
/**
 * The union of the values, such as 'href' or 'info-more'. It shares the object's name, so one
 * import serves as value and type.
 */
export type IconType = (typeof IconType)[keyof typeof IconType]

/**
 * These are private use characters, which have no meaning in other fonts. The Record type makes
 * the compiler demand a glyph for each icon added above.
 */
const glyphs: Readonly<Record<IconType, string>> = {
  [IconType.HREF]: '\ue900',
  [IconType.FILE]: '\ue901',
  [IconType.JUMP]: '\ue902',
  [IconType.ATTACHMENT]: '\ue903',
  [IconType.AUDIO]: '\ue904',
  [IconType.COMMENT]: '\ue905',
  [IconType.INFO_MORE]: '\ue906',
  [IconType.NOTE]: '\ue907',
  [IconType.TASK]: '\ue908',
  [IconType.MAP_LINK]: '\ue909',
}

/** The character that shows an icon in the information icon font. */
export function getIconContentByIconType(type: IconType): string {
  return glyphs[type]
}

/**
 * The names differ between the sides: WebLink leads to HREF, and TopicLink to JUMP. COMMENT and
 * TASK have a glyph but no kind here.
 */
const iconsOfInfoItems: ReadonlyMap<InfoItemType, IconType> = new Map([
  [InfoItemType.Multiple, IconType.INFO_MORE],
  [InfoItemType.Note, IconType.NOTE],
  [InfoItemType.AudioNote, IconType.AUDIO],
  [InfoItemType.Attachment, IconType.ATTACHMENT],
  [InfoItemType.FileLink, IconType.FILE],
  [InfoItemType.TopicLink, IconType.JUMP],
  [InfoItemType.WebLink, IconType.HREF],
  [InfoItemType.MapLink, IconType.MAP_LINK],
])

export function makeInfoButtonProvider(): (type: InfoItemType) => CallbackPromise<InfoButtonAsset | null> {
  return type => {
    // The compiler doesn't notice a kind missing from the map; such a kind is answered with null,
    // not with an error.
    const icon = iconsOfInfoItems.get(type)
    return resolvedPromise(
      icon ? { fontFamily: INFORMATION_ICON_FONT_FAMILY, text: getIconContentByIconType(icon) } : null,
    )
  }
}
