import type {
  BoundaryStyleKey,
  RelationshipStyleKey,
  SummaryStyleKey,
  TopicStyleKey,
  ZoneStyleKey,
} from '../../toolkit/vocabulary/styleKeys'

type StyleOf<Key extends string> = { readonly [Each in Key]?: string }

/** The own style of an element, copied to be pasted onto others. The host keeps it as JSON: the names are fixed. */
export type PortableStyle =
  | {
      readonly kind: 'topic'
      readonly topicStyle: StyleOf<TopicStyleKey>
      /** Of a topic that sums up others. */
      readonly summaryStyle?: StyleOf<SummaryStyleKey>
    }
  | { readonly kind: 'boundary'; readonly boundaryStyle: StyleOf<BoundaryStyleKey> }
  | { readonly kind: 'relationship'; readonly relationshipStyle: StyleOf<RelationshipStyleKey> }
  | { readonly kind: 'zone'; readonly zoneStyle: StyleOf<ZoneStyleKey> }
