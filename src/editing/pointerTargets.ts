import type { PointerTarget } from './editContext'

// What a pointer target belongs to, as an id of the document; null for targets of other things and for none.

type Target = PointerTarget | null | undefined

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
