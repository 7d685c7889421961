import type { SheetView } from '../../document/views/sheetView'
import type { TopicView } from '../../document/views/topicView'
import type { ZoneView } from '../../document/views/zoneView'

/** A whole sheet, or a part of one. */
export type ExportTarget = SheetView | ZoneView | TopicView
