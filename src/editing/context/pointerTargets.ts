import type { SheetFigure } from '../../layout/figures/sheetFigure'
import type { PointerTarget } from './editContext'

// What a pointer target belongs to, as an id of the document; null for targets of other things and for none.

type Target = PointerTarget | null | undefined
type MaybeFigure = SheetFigure | null | undefined

/** The topic itself, or the one that the target is a part of. The play button of a web video is a thing of its own. */
export function topicIdOfPointerTarget(target: Target): string | null {
  if (target?.kind === 'topic') return target.id
  return target && 'topicId' in target && target.kind !== 'web-video-play-button' ? target.topicId : null
}

export function imageTopicIdOfPointerTarget(target: Target): string | null {
  return target?.kind === 'image' || target?.kind === 'image-resize-handle' ? target.topicId : null
}

export function boundaryIdOfPointerTarget(target: Target): string | null {
  if (target?.kind === 'boundary') return target.id
  return target && 'boundaryId' in target ? target.boundaryId : null
}

export function relationshipIdOfPointerTarget(target: Target): string | null {
  if (target?.kind === 'relationship') return target.id
  return target?.kind === 'relationship-control-point' ? target.relationshipId : null
}

export function zoneIdOfPointerTarget(target: Target): string | null {
  switch (target?.kind) {
    case 'zone-body':
    case 'zone-title':
    case 'zone-resize-handle':
    case 'zone-fold-button':
      return target.id
    default:
      return null
  }
}

export function unfoldedZoneIdOfPointerTarget(target: Target, sheetFigure: MaybeFigure): string | null {
  const id = zoneIdOfPointerTarget(target)
  const figure = id === null ? null : sheetFigure?.zoneFigureByZoneId.get(id)
  return figure && !figure.modelAttributes.folded ? id : null
}

/** The topic, boundary or unfolded zone that the target belongs to. */
export function selectableObjectIdOfPointerTarget(target: Target, sheetFigure: MaybeFigure): string | null {
  return (
    topicIdOfPointerTarget(target) ??
    boundaryIdOfPointerTarget(target) ??
    unfoldedZoneIdOfPointerTarget(target, sheetFigure)
  )
}
