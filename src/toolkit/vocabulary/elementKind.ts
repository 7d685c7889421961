/**
 * Defines the string values for kinds of elements, with their union type.
 */
export const ElementKind = {
  Topic: 'topic',
  Relationship: 'relationship',
  Boundary: 'boundary',
  Summary: 'summary',
  Map: 'map',
  Zone: 'zone',
} as const
export type ElementKind = (typeof ElementKind)[keyof typeof ElementKind]
